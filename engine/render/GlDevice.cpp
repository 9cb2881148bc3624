#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <limits>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "engine/render/Changes.hpp"
#include "engine/render/GraphicsDevice.hpp"
#include "engine/render/Shaders.hpp"
#include "engine/render/TextureStream.hpp"

namespace Engine {

class GlDevice final : public GraphicsDevice {
public:
    GlDevice() {
        if (!glGetString(GL_VERSION)) throw std::runtime_error("there is no OpenGL context");
        GLint largestTexture = 0;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largestTexture);
        stream.emplace(largestTexture);
        if (epoxy_has_gl_extension("GL_KHR_robustness")) {
            // The function is looked up once, not in each frame, because epoxy may search for libraries on disk.
            getResetStatus = epoxy_is_desktop_gl() ? +[] { return glGetGraphicsResetStatus(); }
                                                   : +[] { return glGetGraphicsResetStatusKHR(); };
        } else if (epoxy_has_gl_extension("GL_EXT_robustness")) {
            getResetStatus = [] { return glGetGraphicsResetStatusEXT(); };
        }
    }

    ~GlDevice() override { Drop(); }

    void Draw(const FrameData& frame) override {
        // If Prepare has already loaded the frame's textures, drawing doesn't wait for their larger mip levels, which
        // are read in the background.
        const bool waits = !std::exchange(isPrepared, false);
        if (waits) StartReading(frame);
        if (!ready) Build();
        for (const DrawCommand& command : frame.Commands) {
            for (const Texture* texture : {command.Picture, command.Effect.Map}) {
                if (!texture) continue;
                Upload(*texture);
                if (stream->NeedsMoreLevels(*texture)) LoadMissingLevels(*texture, waits);
                textures[texture] = DrawnFrames;
            }
            if (command.Kept) Upload(*command.Kept);
        }
        glBindVertexArray(streamArray);
        glBindBuffer(GL_ARRAY_BUFFER, streamVertices);
        glBufferData(GL_ARRAY_BUFFER, Bytes(frame.Vertices), frame.Vertices.data(), GL_STREAM_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, Bytes(frame.Indices), frame.Indices.data(), GL_STREAM_DRAW);
        DrawCalls = 0;
        glViewport(0, 0, frame.Width, frame.Height);
        glEnable(GL_BLEND);
        frame.Target ? DrawTarget(frame, *frame.Target) : DrawWindow(frame);
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        MakeRoom();
    }

    bool Prepare(const FrameData& frame) override {
        constexpr std::chrono::milliseconds MostTime{8};
        const auto until = TextureStream::Clock::now() + MostTime;
        StartReading(frame);
        if (!ready) Build();
        isPrepared = std::ranges::all_of(frame.Commands, [&](const DrawCommand& command) {
            return std::ranges::all_of(std::array{command.Picture, command.Effect.Map}, [&](const Texture* texture) {
                return !texture || !IsNewFile(*texture) || stream->Upload(*texture, until);
            });
        });
        return isPrepared;
    }
    void PreloadPictures(const Texture& texture) override {
        if (texture.deviceId) return;
        Describe(texture);
        stream->Queue(texture);
    }
    void UploadAhead() override {
        constexpr std::chrono::milliseconds MostTime{2};
        stream->UploadQueued(TextureStream::Clock::now() + MostTime);
    }

    void SetSamples(int samples) override { windowSamples = samples; }

    Picture Read(const RenderTarget* target, int width, int height) override {
        if (target) Upload(*target);
        glBindFramebuffer(GL_FRAMEBUFFER, target ? target->frameBuffer : window.Joined ? window.Joined : window.Drawn);
        Picture picture(width, height);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        if (!target) {  // OpenGL returns the window's lowest row first, and meaningless alpha values
            for (int y = 0; y < height / 2; ++y) {
                std::swap_ranges(picture.At(0, y), picture.At(0, y) + size_t{4} * width, picture.At(0, height - 1 - y));
            }
            for (size_t i = 3; i < picture.Pixels.size(); i += 4) picture.Pixels[i] = 255;
            return picture;
        }
        for (size_t i = 0; i < picture.Pixels.size(); i += 4) {
            const unsigned alpha = picture.Pixels[i + 3];
            if (alpha == 0 || alpha == 255) continue;
            for (size_t c = i; c < i + 3; ++c) {
                picture.Pixels[c] = static_cast<uint8_t>(std::min(255u, (picture.Pixels[c] * 255 + alpha / 2) / alpha));
            }
        }
        return picture;
    }

    void Forget(const Texture& texture) override {
        textures.erase(&texture);
        stream->Forget(texture);
        if (texture.deviceId) glDeleteTextures(1, &texture.deviceId);
        if (const auto* target = dynamic_cast<const RenderTarget*>(&texture)) Forget(*target);
        texture.deviceId = texture.uploadedRevision = 0;
        texture.device = nullptr;
    }

    void Forget(const Mesh& mesh) override {
        meshes.erase(&mesh);
        glDeleteVertexArrays(1, &mesh.vertexArray);
        glDeleteBuffers(1, &mesh.vertexBuffer);
        glDeleteBuffers(1, &mesh.indexBuffer);
        mesh.vertexArray = mesh.vertexBuffer = mesh.indexBuffer = mesh.uploadedRevision = 0;
        mesh.device = nullptr;
    }

    bool IsLost() const override { return getResetStatus && getResetStatus() != GL_NO_ERROR; }
    void ForgetAll() override { Drop(); }

private:
    template <class T>
    static GLsizeiptr Bytes(const std::vector<T>& list) {
        return static_cast<GLsizeiptr>(list.size() * sizeof(T));
    }

    struct Program {
        GLuint Id = 0;
        GLint Turn = -1, Origin = -1, ToClip = -1, Tint = -1, Values = -1, Area = -1, TexelSize = -1;
    };

    static GLuint Compile(GLenum kind, const std::string& source) {
        const GLuint shader = glCreateShader(kind);
        const std::string whole = (epoxy_is_desktop_gl() ? "#version 330 core\n" : "#version 300 es\n") + source;
        const char* text = whole.c_str();
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        GLint fine = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
        if (!fine) {
            char message[1024] = {};
            glGetShaderInfoLog(shader, sizeof message, nullptr, message);
            glDeleteShader(shader);
            throw std::runtime_error(std::string("a shader doesn't compile: ") + message);
        }
        return shader;
    }

    static Program Link(const char* pixelSource) {
        Program program{glCreateProgram()};
        const GLuint vertex = Compile(GL_VERTEX_SHADER, VertexShader);
        const GLuint pixel = Compile(GL_FRAGMENT_SHADER, std::string(PixelShaderStart) + pixelSource);
        glAttachShader(program.Id, vertex);
        glAttachShader(program.Id, pixel);
        glLinkProgram(program.Id);
        glDeleteShader(vertex);
        glDeleteShader(pixel);
        GLint fine = 0;
        glGetProgramiv(program.Id, GL_LINK_STATUS, &fine);
        if (!fine) throw std::runtime_error("a shader doesn't link");
        program.ToClip = glGetUniformLocation(program.Id, "toClip");
        program.Turn = glGetUniformLocation(program.Id, "turn");
        program.Origin = glGetUniformLocation(program.Id, "origin");
        program.Area = glGetUniformLocation(program.Id, "area");
        program.Tint = glGetUniformLocation(program.Id, "tint");
        program.Values = glGetUniformLocation(program.Id, "values");
        program.TexelSize = glGetUniformLocation(program.Id, "texelSize");
        glUseProgram(program.Id);
        glUniform1i(glGetUniformLocation(program.Id, "map"), 1);
        return program;
    }

    static void DescribeVertices() {
        const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        glEnableVertexAttribArray(0);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, X)));
        glEnableVertexAttribArray(1);
        glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, U)));
        glEnableVertexAttribArray(2);
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, Color)));
    }

    void Build() {
        for (size_t i = 0; i < programs.size(); ++i) programs[i] = Link(PixelShaders[i]);
        glGenVertexArrays(1, &streamArray);
        glGenBuffers(1, &streamVertices);
        glGenBuffers(1, &streamIndices);
        glBindVertexArray(streamArray);
        glBindBuffer(GL_ARRAY_BUFFER, streamVertices);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, streamIndices);
        DescribeVertices();
        const uint8_t pixel[] = {255, 255, 255, 255};
        glGenTextures(1, &white);
        glBindTexture(GL_TEXTURE_2D, white);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        ready = true;
    }

    void Drop() {
        while (!textures.empty()) Forget(*textures.begin()->first);
        while (!meshes.empty()) Forget(**meshes.begin());
        if (!ready) return;
        DeleteWindowBuffers();
        for (Program& program : programs) glDeleteProgram(program.Id);
        glDeleteVertexArrays(1, &streamArray);
        glDeleteBuffers(1, &streamVertices);
        glDeleteBuffers(1, &streamIndices);
        glDeleteTextures(1, &white);
        ready = false;
    }

    static bool IsNewFile(const Texture& texture) { return texture.IsFile && texture.uploadedRevision == 0; }

    // Starts reading all new textures of a frame in parallel. The first frame of a screen can need a dozen of them.
    void StartReading(const FrameData& frame) {
        if (!frame.Target) stream->SetWindowHeight(frame.Height);
        for (const DrawCommand& command : frame.Commands) {
            if (command.Picture && stream->IsMeasured(*command.Picture))
                stream->NoteUse(*command.Picture, MeasureTexelsPerPixel(frame, command));
        }
        for (const DrawCommand& command : frame.Commands) {
            for (const Texture* texture : {command.Picture, command.Effect.Map}) {
                if (!texture || !IsNewFile(*texture)) continue;
                if (!texture->deviceId) Describe(*texture);
                stream->Begin(*texture);
            }
        }
    }

    // Reads a texture again, with more detail, if it is drawn larger than the largest mip level that is on the graphics
    // card.
    void LoadMissingLevels(const Texture& page, bool waits) {
        if (!waits) return stream->QueueFirst(page);
        while (stream->NeedsMoreLevels(page)) stream->UploadCompletely(page);
        changes.Forget();  // the pixels have changed after the frame was built, so redraw everything
    }

    // Returns how many texels of the texture cover one pixel, which determines the mip level. For rotated pictures,
    // drivers may use an approximation, so this is the lowest value that any driver can use.
    static float MeasureTexelsPerPixel(const FrameData& frame, const DrawCommand& command) {
        // Measures only one triangle, because all triangles of a stored mesh have the same scale.
        const Mesh* mesh = command.Kept;
        const std::vector<Vertex>& vertices = mesh ? mesh->vertices : frame.Vertices;
        const uint32_t* indices = mesh ? mesh->indices.data() : &frame.Indices[command.First];
        const Vec2 size{static_cast<float>(command.Picture->Width), static_cast<float>(command.Picture->Height)};
        float least = std::numeric_limits<float>::infinity();
        for (uint32_t i = 0; i + 2 < (mesh ? 3 : command.Count); i += 3) {
            const Vertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
            Vec2 ab{b.X - a.X, b.Y - a.Y}, ac{c.X - a.X, c.Y - a.Y};
            if (mesh) ab = command.Place.X * ab.X + command.Place.Y * ab.Y;
            if (mesh) ac = command.Place.X * ac.X + command.Place.Y * ac.Y;
            const Vec2 abTexels = Vec2{b.U - a.U, b.V - a.V} * size, acTexels = Vec2{c.U - a.U, c.V - a.V} * size;
            const float area = std::abs(ab.X * ac.Y - ab.Y * ac.X);
            if (area == 0) continue;
            const Vec2 right = abTexels * ac.Y - acTexels * ab.Y, up = acTexels * ab.X - abTexels * ac.X;
            const float longest = std::max({std::abs(right.X), std::abs(right.Y), std::abs(up.X), std::abs(up.Y)});
            least = std::min(least, longest / area);
        }
        return least;
    }

    void Upload(const Texture& texture) {
        if (texture.uploadedRevision >= texture.revision) return;
        if (!texture.deviceId) Describe(texture);
        if (const auto* target = dynamic_cast<const RenderTarget*>(&texture)) {
            texture.uploadedRevision = texture.revision;
            glBindTexture(GL_TEXTURE_2D, texture.deviceId);
            return BuildTarget(*target);
        }
        if (texture.uploadedRevision == 0) return stream->UploadCompletely(texture);
        const std::shared_ptr<const Picture> picture = texture.source();
        if (!texture.Premultiplied || picture->Width != texture.Width || picture->Height != texture.Height)
            return stream->UploadCompletely(texture);
        glBindTexture(GL_TEXTURE_2D, texture.deviceId);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, picture->Width);
        glTexSubImage2D(GL_TEXTURE_2D, 0, texture.dirtyLeft, texture.dirtyTop, texture.dirtyRight - texture.dirtyLeft,
                        texture.dirtyBottom - texture.dirtyTop, GL_RGBA, GL_UNSIGNED_BYTE,
                        picture->At(texture.dirtyLeft, texture.dirtyTop));
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
        texture.uploadedRevision = texture.revision;
        texture.dirtyLeft = texture.dirtyTop = texture.dirtyRight = texture.dirtyBottom = 0;
    }

    void Describe(const Texture& texture) {
        texture.deviceId = TextureStream::Create(texture);
        texture.device = this;
        textures[&texture] = DrawnFrames;
    }

    // A buffer with the window's picture, which is kept from frame to frame. With anti-aliasing, Drawn has several
    // samples per pixel, and Joined their average.
    struct Sampled {
        GLuint Drawn = 0, Joined = 0, DrawnColor = 0, JoinedColor = 0;
        int Width = 0, Height = 0, Samples = 0;
    };

    const Sampled& GetWindowBuffers(int width, int height) {
        if (window.Width == width && window.Height == height && window.Samples == windowSamples) return window;
        DeleteWindowBuffers();
        window.Width = width;
        window.Height = height;
        window.Samples = windowSamples;
        glGenFramebuffers(1, &window.Drawn);
        glGenRenderbuffers(1, &window.DrawnColor);
        Attach(window.Drawn, window.DrawnColor, windowSamples, width, height);
        if (windowSamples == 1) return window;
        glGenFramebuffers(1, &window.Joined);
        glGenRenderbuffers(1, &window.JoinedColor);
        Attach(window.Joined, window.JoinedColor, 1, width, height);
        return window;
    }

    static void Attach(GLuint frameBuffer, GLuint color, int samples, int width, int height) {
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        glBindRenderbuffer(GL_RENDERBUFFER, color);
        // 0 requests a single sample per pixel. For 1, OpenGL may use more.
        const int wanted = samples > 1 ? std::min(most, samples) : 0;
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, wanted, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
    }

    void DrawTarget(const FrameData& frame, const RenderTarget& target) {
        Upload(target);
        const PixelRect whole{0, 0, frame.Width, frame.Height};
        glBindFramebuffer(GL_FRAMEBUFFER, target.sampledBuffer ? target.sampledBuffer : target.frameBuffer);
        for (const DrawPass& pass : frame.Passes) ExecutePass(frame, pass, whole);
        if (target.sampledBuffer) Copy(target.sampledBuffer, target.frameBuffer, whole);
    }

    // Draws only the areas that have changed. They are drawn into a separate buffer, which is then copied into the
    // window, because the window's own buffer loses its contents after each frame.
    void DrawWindow(const FrameData& frame) {
        ++DrawnFrames;
        const PixelRect whole{0, 0, frame.Width, frame.Height}, shown{0, 0, frame.WindowWidth, frame.WindowHeight};
        const Sampled& buffers = GetWindowBuffers(frame.Width, frame.Height);
        const std::vector<PixelRect>& areas = changes.Find(frame);
        glBindFramebuffer(GL_FRAMEBUFFER, buffers.Drawn);
        for (const PixelRect& area : areas) {
            for (const DrawPass& pass : frame.Passes) ExecutePass(frame, pass, area);
        }
        if (windowSamples == 1) return Copy(buffers.Drawn, 0, whole, shown);
        // Samples can only be averaged into a buffer of the same format. The window may have another format, so a
        // second copy is needed.
        for (const PixelRect& area : areas) Copy(buffers.Drawn, buffers.Joined, area);
        Copy(buffers.Joined, 0, whole, shown);
    }

    // Returns how many pixels a texture from a file occupies on the graphics card, with all its mip levels.
    size_t CountFilePixels(const Texture& texture) const {
        if (!texture.IsFile) return 0;
        const int skipped = stream->CountSkippedLevels(texture);
        size_t level = static_cast<size_t>(texture.Width) * texture.Height >> 2 * skipped, all = level;
        for (int i = skipped; texture.Smooth && i < texture.MipLevels; ++i) all += level /= 4;
        return all;
    }

    // Deletes textures from the graphics card if there are too many, beginning with those that haven't been drawn for
    // the longest time. They are read from their files again when they are needed.
    void MakeRoom() {
        // 384 MB; a town with some of its screens takes 300 MB of texture memory.
        constexpr size_t MostPixels = 96 << 20;
        constexpr uint64_t ShortlyBefore = 30;  // textures that were drawn within this number of frames are kept
        size_t filePixels = 0;
        for (const auto& [texture, lastFrame] : textures) filePixels += CountFilePixels(*texture);
        while (filePixels > MostPixels) {
            const auto isOlder = [](const auto& a, const auto& b) {
                return a.first->IsFile != b.first->IsFile ? a.first->IsFile : a.second < b.second;
            };
            const auto oldest = std::ranges::min_element(textures, isOlder);
            if (oldest->second + ShortlyBefore > DrawnFrames) return;
            filePixels -= CountFilePixels(*oldest->first);
            Forget(*oldest->first);
        }
    }

    void DeleteWindowBuffers() {
        changes.Forget();
        glDeleteFramebuffers(1, &window.Drawn);
        glDeleteFramebuffers(1, &window.Joined);
        glDeleteRenderbuffers(1, &window.DrawnColor);
        glDeleteRenderbuffers(1, &window.JoinedColor);
        window = {};
    }

    static void Copy(GLuint from, GLuint to, const PixelRect& area) { Copy(from, to, area, area); }

    // Copies an area of one buffer to a place in another one, and scales it if the place has another size.
    static void Copy(GLuint from, GLuint to, const PixelRect& area, const PixelRect& place) {
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
        glBlitFramebuffer(area.X, area.Y, area.X + area.Width, area.Y + area.Height, place.X, place.Y,
                          place.X + place.Width, place.Y + place.Height, GL_COLOR_BUFFER_BIT,
                          area == place ? GL_NEAREST : GL_LINEAR);
    }

    void BuildTarget(const RenderTarget& target) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, target.Width, target.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        if (!target.frameBuffer) glGenFramebuffers(1, &target.frameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, target.frameBuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.deviceId, 0);
        glClearColor(0, 0, 0, 0);
        glDisable(GL_SCISSOR_TEST);
        glClear(GL_COLOR_BUFFER_BIT);
        if (target.Samples > 1) {
            if (!target.sampledBuffer) {
                glGenFramebuffers(1, &target.sampledBuffer);
                glGenRenderbuffers(1, &target.sampledColor);
            }
            Attach(target.sampledBuffer, target.sampledColor, target.Samples, target.Width, target.Height);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
    }

    static void Forget(const RenderTarget& target) {
        glDeleteFramebuffers(1, &target.frameBuffer);
        glDeleteFramebuffers(1, &target.sampledBuffer);
        glDeleteRenderbuffers(1, &target.sampledColor);
        target.frameBuffer = target.sampledBuffer = target.sampledColor = 0;
    }

    void Upload(const Mesh& mesh) {
        if (mesh.uploadedRevision == mesh.revision) return;
        mesh.uploadedRevision = mesh.revision;
        mesh.device = this;
        meshes.insert(&mesh);
        if (!mesh.vertexArray) {
            glGenVertexArrays(1, &mesh.vertexArray);
            glGenBuffers(1, &mesh.vertexBuffer);
            glGenBuffers(1, &mesh.indexBuffer);
            glBindVertexArray(mesh.vertexArray);
            glBindBuffer(GL_ARRAY_BUFFER, mesh.vertexBuffer);
            glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.indexBuffer);
            DescribeVertices();
        }
        glBindVertexArray(mesh.vertexArray);
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertexBuffer);
        glBufferData(GL_ARRAY_BUFFER, Bytes(mesh.vertices), mesh.vertices.data(), GL_DYNAMIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, Bytes(mesh.indices), mesh.indices.data(), GL_DYNAMIC_DRAW);
    }

    void ExecutePass(const FrameData& frame, const DrawPass& pass, const PixelRect& wanted) {
        const PixelRect seen = GetIntersection(pass.Viewport, wanted);
        const bool isPartly = !frame.Target;
        if (seen.Width == 0 || seen.Height == 0) return;
        // Render targets are drawn upside down, so that their first row is the top row, as in picture files.
        const auto scissor = [&](const PixelRect& area) {
            const int lowest = frame.Target ? frame.Height - area.Y - area.Height : area.Y;
            glScissor(area.X, lowest, area.Width, area.Height);
        };
        glEnable(GL_SCISSOR_TEST);
        scissor(seen);
        if (pass.Clears) {
            const Color& color = pass.ClearColor;
            glClearColor(color.R * color.A, color.G * color.A, color.B * color.A, color.A);
            glClear(GL_COLOR_BUFFER_BIT);
        }
        for (size_t i = pass.FirstCommand; i < pass.FirstCommand + pass.CommandCount; ++i) {
            const DrawCommand& command = frame.Commands[i];
            const PixelRect area = command.Clipped ? GetIntersection(seen, command.Clip) : seen;
            if (area.Width == 0 || area.Height == 0 || (isPartly && !changes.Reaches(i, area))) continue;
            scissor(area);
            Issue(command, frame);
        }
    }

    void Issue(const DrawCommand& command, const FrameData& frame) {
        const Program& program = programs[static_cast<size_t>(command.Effect.Kind)];
        glUseProgram(program.Id);
        const float up = frame.Target ? -1 : 1;
        glUniform4f(program.ToClip, 2 / static_cast<float>(frame.Width), up * 2 / static_cast<float>(frame.Height), -1,
                    -up);
        // The vertices in the frame are already in pixels. Only kept meshes need a transform.
        const Transform place = command.Kept ? command.Place : Transform{};
        glUniform4f(program.Turn, place.X.X, place.X.Y, place.Y.X, place.Y.Y);
        glUniform2f(program.Origin, place.Origin.X, place.Origin.Y);
        const Color tint = command.Kept ? command.Tint : Color{};
        glUniform4f(program.Tint, tint.R * tint.A, tint.G * tint.A, tint.B * tint.A, tint.A);
        glUniform4fv(program.Values, 4, command.Effect.Values.data());
        glUniform4f(program.Area, command.Area.Min.X, command.Area.Min.Y, command.Area.Max.X, command.Area.Max.Y);
        const Texture* picture = command.Picture;
        glUniform2f(program.TexelSize, 1 / static_cast<float>(picture ? picture->Width : 1),
                    1 / static_cast<float>(picture ? picture->Height : 1));
        switch (command.Blend) {
            case Blend::Normal:
                glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
                break;
            case Blend::Add:
                glBlendFunc(GL_ONE, GL_ONE);
                break;
            case Blend::Replace:
                glBlendFunc(GL_ONE, GL_ZERO);
                break;
        }
        if (command.Effect.Map) {
            glActiveTexture(GL_TEXTURE1);
            glBindTexture(GL_TEXTURE_2D, command.Effect.Map->deviceId);
            glActiveTexture(GL_TEXTURE0);
        }
        glBindTexture(GL_TEXTURE_2D, picture ? picture->deviceId : white);
        glBindVertexArray(command.Kept ? command.Kept->vertexArray : streamArray);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(command.Count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(size_t{command.First} * sizeof(uint32_t)));
        ++DrawCalls;
    }

    bool ready = false, isPrepared = false;
    std::optional<TextureStream> stream;
    GLenum (*getResetStatus)() = nullptr;  // null if the driver can't report a lost context
    int windowSamples = 1;
    Sampled window;
    Changes changes;  // finds the areas of the window that have changed
    std::array<Program, PixelShaders.size()> programs;
    GLuint streamArray = 0, streamVertices = 0, streamIndices = 0, white = 0;
    std::unordered_map<const Texture*, uint64_t> textures;  // the frame in which each texture was last drawn
    std::unordered_set<const Mesh*> meshes;
};

std::unique_ptr<GraphicsDevice> MakeGlDevice() { return std::make_unique<GlDevice>(); }

}  // namespace Engine
