using System.Buffers.Binary;

namespace Engine;

/// <summary>The format of uncompressed samples of 8, 16, 24 or 32 bits.</summary>
internal readonly record struct PcmFormat(int Channels, int Rate, int SampleBytes, bool IsFloating)
{
    private const int IntegerSamples = 1;
    private const int FloatSamples = 3;
    private const int ExtendedFormat = 0xFFFE;
    private const int ExtendedKindOffset = 24;

    public int FrameBytes => Channels * SampleBytes;

    /// <summary>Reads the format chunk of WAV and AVI files.</summary>
    public static PcmFormat Read(ReadOnlySpan<byte> chunk)
    {
        if (chunk.Length < 16)
            throw new InvalidDataException("The sound's format is missing.");
        int kind = BinaryPrimitives.ReadUInt16LittleEndian(chunk);
        if (kind == ExtendedFormat && chunk.Length >= ExtendedKindOffset + 2)
            kind = BinaryPrimitives.ReadUInt16LittleEndian(chunk[ExtendedKindOffset..]);
        PcmFormat format = new(
            BinaryPrimitives.ReadUInt16LittleEndian(chunk[2..]), BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]),
            BinaryPrimitives.ReadUInt16LittleEndian(chunk[14..]) / 8, kind == FloatSamples);
        var known = kind == IntegerSamples && format.SampleBytes is >= 1 and <= 4 || kind == FloatSamples && format.SampleBytes == 4;
        if (!known || format.Channels is < 1 or > 8 || format.Rate is < 1 or > 768_000)
            throw new InvalidDataException("Sound of a kind that can't be read.");
        return format;
    }

    public void Convert(ReadOnlySpan<byte> bytes, Span<float> samples)
    {
        for (var i = 0; i < samples.Length; i++)
            samples[i] = Sample(bytes[(i * SampleBytes)..]);
    }

    private float Sample(ReadOnlySpan<byte> at) => SampleBytes switch
    {
        1 => (at[0] - 128) / 128f,
        2 => BinaryPrimitives.ReadInt16LittleEndian(at) / 32768f,
        3 => (at[0] << 8 | at[1] << 16 | at[2] << 24) / 2147483648f,
        _ when IsFloating => BinaryPrimitives.ReadSingleLittleEndian(at),
        _ => BinaryPrimitives.ReadInt32LittleEndian(at) / 2147483648f,
    };
}
