def read(file):
    raise NotImplementedError
