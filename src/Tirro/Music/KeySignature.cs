namespace Orvo.Music;

/// <summary>Whether a key is major or minor. A key signature stands for one key of each mode.</summary>
public enum ModeType
{
    Major,
    Minor,
}

/// <summary>A key signature, by the number of sharps or, below zero, of flats.</summary>
public sealed class KeySignature(int fifths, ModeType mode)
{
    private const int MaxFlats = 7;

    /// <summary>The names of the keys, from the most flats to the most sharps. The outermost minor keys have the names
    /// that are usual in chord charts.</summary>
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
