/*
 * Reads the description of uncompressed little-endian sound and turns its samples into floats.
 * Read rejects sample sizes and tags that ReadSample has no case for, so it comes before Convert.
 * Convert keeps the order of the samples, so interleaved channels stay interleaved.
 */
using System.Buffers.Binary;

namespace Engine;

/// <summary>The format of uncompressed samples of 8, 16, 24 or 32 bits.</summary>
internal readonly record struct PcmFormat(int Channels, int Rate, int SampleBytes, bool IsFloating)
{
    // The tags by which files name their format.
    private const int IntegerTag = 1;
    private const int FloatTag = 3;
    /// <summary>Stands for a longer description, in which the real tag follows.</summary>
    private const int ExtendedTag = 0xFFFE;
    private const int ExtendedTagOffset = 24;

    public int FrameBytes => Channels * SampleBytes;

    /// <summary>Reads the format chunk of WAV and AVI files.</summary>
    public static PcmFormat Read(ReadOnlySpan<byte> chunk)
    {
        if (chunk.Length < 16)
            throw new InvalidDataException("The sound's format is missing.");
        int tag = BinaryPrimitives.ReadUInt16LittleEndian(chunk);
        // A chunk too short to hold the real tag keeps the extended one, and is rejected below.
        if (tag == ExtendedTag && chunk.Length >= ExtendedTagOffset + 2)
            tag = BinaryPrimitives.ReadUInt16LittleEndian(chunk[ExtendedTagOffset..]);
        PcmFormat format = new(
            BinaryPrimitives.ReadUInt16LittleEndian(chunk[2..]), BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]),
            BinaryPrimitives.ReadUInt16LittleEndian(chunk[14..]) / 8, tag == FloatTag);
        var isSupported = (tag == IntegerTag && format.SampleBytes is >= 1 and <= 4)
            || (tag == FloatTag && format.SampleBytes == 4);
        if (!isSupported || format.Channels is < 1 or > 8 || format.Rate is < 1 or > 768_000)
            throw new InvalidDataException($"Sound of the format {tag} isn't supported: {format}.");
        return format;
    }

    /// <summary>
    /// The length of samples decides how much is read, so bytes must hold SampleBytes for each of
    /// them.
    /// </summary>
    public void Convert(ReadOnlySpan<byte> bytes, Span<float> samples)
    {
        for (var i = 0; i < samples.Length; i++)
            samples[i] = ReadSample(bytes[(i * SampleBytes)..]);
    }

    /// <summary>
    /// Integers are scaled to the range from -1 to 1, while floats pass unchanged. Single bytes are
    /// unsigned with silence at 128, so 0 gives -1. Three bytes fill the upper part of an int,
    /// which puts their sign bit in place: FF FF FF becomes -256, and -1/8388608 after the
    /// division.
    /// </summary>
    private float ReadSample(ReadOnlySpan<byte> bytes) => SampleBytes switch
    {
        1 => (bytes[0] - 128) / 128f,
        2 => BinaryPrimitives.ReadInt16LittleEndian(bytes) / 32768f,
        3 => (bytes[0] << 8 | bytes[1] << 16 | bytes[2] << 24) / 2147483648f,
        _ when IsFloating => BinaryPrimitives.ReadSingleLittleEndian(bytes),
        _ => BinaryPrimitives.ReadInt32LittleEndian(bytes) / 2147483648f,
    };
}
