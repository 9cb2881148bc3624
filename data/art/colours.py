"""The colours that code uses in a level, one by name; `#rrggbbaa` where something shines through."""
from kit import PALETTES, color, dark

INK, WHITE, SNOW_TEXT = color('ink'), '#ffffff', '#2f1b13'
PIPES = ('#b98a52', '#8f9a9c', '#c9932f', '#b5482f', '#3f7470')  # wood, iron, brass, red lead, teal enamel
ROCKS = ('#8f8078', '#a5958a', '#9a897d', '#b5a698')
HARD = ('#554e60', '#696277', '#5f586b', '#7d7690')

PALETTES['level'] = dict(
    ElbowClosedFill='#b5482f', ElbowClosedOuter='#6d2219', ElbowLeftFill='#5a93c2', ElbowLeftOuter='#2d4d6c', ElbowRightFill='#d2644a', ElbowRightOuter='#74291c',
    ElbowConverterFill='#f2a33c', ElbowConverterOuter='#9c4a1c', ElbowMouseoverFill='#fff3c4', ElbowMouseoverOuter='#e0a940', ElbowOpenFill='#f4e1b6', ElbowOpenOuter='#4a3a36',
    ElbowPlanned='#f4e1b6cc', ElbowPlannedClosed='#e0806acc', ElbowRockFill='#b9c9d8', ElbowRockOuter='#4c4a5c', ElbowHeat='#f0562a',
    PipeInside=tuple(dark(c, .62) for c in PIPES), PipeOutside=PIPES, PipeThermalInside='#5c2a22', PipeThermalOutside='#d8743a', PipeLoopInside='#6a2e1a', PipeLoopOutside='#f2a33c',
    PipeInvalid='#e0523a', PipePlanned='#fbf0d6', PipeHeat='#f0562a', PipeOil='#140d0b', PipeOilMouseOver='#5a3a26', PipeMouseOverInside='#8a6a34', PipeMouseOverOutside='#fff0b8',
    LavaOutline='#5c1f1a', LavaParticleColor='#ffb84a', LavaBrights=('#ffc24a', '#ff9a35', '#f57a2c'), LavaDarks=('#e2541f', '#cf4420', '#b5361e'), Shadow='#2a131266',
    **{f'RockColor{i + 1}': c for i, c in enumerate(ROCKS)}, **{f'HardRockColor{i + 1}': c for i, c in enumerate(HARD)},
    ExpenseColor='#f0705a', RefundColor='#9fd9a4', ErrorColor='#e8452f', TextDefault=WHITE, TextSnow=SNOW_TEXT,
    ThermalSeismicEdge='#f2a33c55', ThermalSeismicWave='#ffe08acc', ThermalSeismicCenter='#e8622a88', HeatGasGrowth='#9cc27a66', HeatGasGrowth2='#e3f5b8cc',
    SummaryText=INK, SummaryBonus='#35706a', SummaryLoss='#a83a26',
    ExcerptDowserFill='#c98a2f', ExcerptMoleFill='#8a6a7c', ExcerptPipeFill='#7c8a8c', ExcerptRigFill='#a96c38', ExcerptScannerFill='#e0a940', ExcerptSiloFill='#b5482f', ExcerptWagonFill='#3f7470',
    **{f'Excerpt{k}Outline': dark(c, .5) for k, c in dict(Dowser='#c98a2f', Mole='#8a6a7c', Pipe='#7c8a8c', Rig='#a96c38', Scanner='#e0a940', Silo='#b5482f', Wagon='#3f7470').items()},
    GraphSupply='#3a2620', GraphSpilled='#8e3a32', GraphMoney='#c98a2f', GraphEarned='#3f7470', GraphSpent='#b5482f', GraphScore='#6a3550', GraphLeft='#3f6f9c', GraphRight='#c0523a',
    EarningTotal='#34495e', GraphLeftPetrol='#5f8f4e', GraphRightPetrol='#d9a136', EarningTotalPetrol='#7d8a3a', GraphPipes='#7c8a8c', GraphMoles='#8a6a7c', GraphScanners='#e0a940',
    GraphSavedOnPipes='#7fb3a8', GraphSavedOnRocks='#a9a24a', GraphSpentOnRocks='#75655e',
    GhostPriceNoMoney='#f0563c', GhostDefaultSpriteColor='#ffffffd8', GhostSpriteColor='#f08a7a99', WagonWheelDefault='#f4e1b6', WagonWheelSnow='#7d5a44',
    WagonWheelButtonsDefault=WHITE, WagonWheelButtonsSnow=SNOW_TEXT, CannotAffordButton='#ffffff80', CannotAffordButtonSnow='#2f1b1380')
PALETTES['level']['Oil'], PALETTES['level']['Petrol'], PALETTES['level']['Water'] = '#2b1a16', '#d9a92c', color('water')
PALETTES['well'] = dict(backgroundFull='#3b2a30', outerFull='#6a4a3c', innerFull='#a5754c', backgroundEmpty='#6d5a52', outerEmpty='#8a7264', innerEmpty='#a8917f',
                        oil='#1d1512', oilShine='#5c463c', water='#4d8fa3', waterShine='#b8e0e6', gas='#9cc27a', gasShine='#e3f5b8')
PALETTES['company'] = dict(left='#3f6f9c', right='#b5482f', leftPetrol='#5f8f4e', rightPetrol='#d9a136', neutral='#a97c50')
