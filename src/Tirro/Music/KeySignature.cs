namespace Orvo.Music;

public enum ModeType
{
    Major,
    Minor,
}

/// <summary>A key by its sharps, or by its flats below zero.</summary>
public sealed class KeySignature(int fifths, ModeType mode)
{
    private const int MaxFlats = 7;

    /// <summary>From the most flats to the most sharps. The outermost minor keys go by the names that chord charts
    /// use.</summary>
    private static readonly IReadOnlyDictionary<ModeType, string[]> SignatureToString =
        new Dictionary<ModeType, string[]>
        {
            [ModeType.Major] =
                ["Cb", "Gb", "Db", "Ab", "Eb", "Bb", "F", "C", "G", "D", "A", "E", "B", "F#", "C#"],
            [ModeType.Minor] =
                ["G#m", "Ebm", "Bbm", "Fm", "Cm", "Gm", "Dm", "Am", "Em", "Bm", "F#m", "C#m", "G#m", "D#m", "Bbm"],
        };

    public int Fifths => fifths;

    public ModeType Mode => mode;

    public override string ToString() =>
        SignatureToString.GetValueOrDefault(mode)?.ElementAtOrDefault(fifths + MaxFlats)
        ?? throw new KeyNotFoundException($"No key has {fifths} fifths in mode {mode}.");
}
