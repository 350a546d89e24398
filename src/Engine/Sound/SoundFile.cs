namespace Engine;

/// <summary>A sound file that is read from the beginning or from any frame.</summary>
internal abstract class SoundFile : IDisposable
{
    public abstract int Channels { get; }

    public abstract int Rate { get; }

    public abstract long Frames { get; }

    /// <summary>Opens a file, whose format is recognised by its first bytes.</summary>
    /// <exception cref="InvalidDataException">The file is damaged, empty or of another format.</exception>
    public static SoundFile Open(Stream stream)
    {
        Span<byte> header = stackalloc byte[12];
        header = header[..stream.ReadAtLeast(header, header.Length, throwOnEndOfStream: false)];
        stream.Position = 0;
        SoundFile? file = null;
        if (header.StartsWith("OggS"u8))
            file = new VorbisFile(stream);
        else if (header.StartsWith("RIFF"u8))
            file = header.EndsWith("AVI "u8) ? new VideoFile(stream) : new WaveFile(stream);
        if (file is { Frames: > 0 })
            return file;
        stream.Dispose();
        throw new InvalidDataException(file is null ? "Not an Ogg, WAV or AVI file." : "The sound is empty.");
    }

    /// <summary>Reads whole frames. Returns the number of samples, or 0 at the end.</summary>
    public abstract int Read(Span<float> target);

    public abstract void Seek(long frame);

    public abstract void Dispose();
}
