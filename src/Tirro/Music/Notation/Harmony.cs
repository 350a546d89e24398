namespace MusicXml.Domain;

/// <summary>A chord above the notes, with its diagram.</summary>
public sealed class Harmony
{
    public ChordFrame Frame { get; set; } = new();

    public string? Root { get; set; }

    /// <summary>The accidental: "", "b" or "#".</summary>
    public string? Alter { get; set; }

    public BassNote? Bass { get; set; }

    /// <summary>The kind of chord in the words of MusicXML, such as "minor-seventh".</summary>
    public string? Kind { get; set; }

    /// <summary>The suffix after the root, such as "m7".</summary>
    public string? Name { get; set; }

    public Holder<int>? Offset { get; set; }

    public string Chord => Root + Alter + Name;

    public override string ToString()
    {
        var bass = Bass is null ? "" : "/" + Bass.Name;
        return $"{Root}{Alter} {Kind}{bass} ({Root}{Alter}{Kind}{bass})";
    }

    /// <summary>The bass note of a chord such as C/G.</summary>
    public sealed class BassNote
    {
        public string? Root { get; set; }

        public string? Alter { get; set; }

        public string Name => Root + Alter;
    }

    /// <summary>The diagram of a chord.</summary>
    public sealed class ChordFrame
    {
        public int StringCount { get; set; }

        public int FretCount { get; set; }

        public List<Note> Notes { get; set; } = [];

        /// <summary>A note of a diagram. Strings are counted from 1; fret and finger 0 are an open string.</summary>
        public sealed class Note
        {
            public int String { get; set; }

            public int Fret { get; set; }

            public int Fingering { get; set; }
        }
    }
}
