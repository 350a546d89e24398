using Modules.Content.Music;
using Orvo.Music;

namespace Tirro.PlayAlong;

/// <summary>Turns a song's structure, as the catalogue has it, into the bars that the play-along page shows. It adds a
/// bar that counts in before the song, and makes sure that the last bar is empty.</summary>
public sealed partial class SongStructureProvider
{
    /// <summary>The gap between two beats of the count-in, in measures.</summary>
    private const float CountInGap = 0.01f;

    private readonly List<KaraokeContentSection> _sections = [];

    public SongStructureProvider(SongStructure songStructure, TimeSignature timeSignature)
    {
        _sections.Add(CreateCountingBar(-1, 1, timeSignature));
        var start = songStructure.SongStartBarIndex;
        // The clock has a time for each bar line, and so one more than there are bars.
        var barCount = Math.Max(songStructure.Structure.Length, songStructure.Clock.Length - 1);
        KaraokeContentLyric? previousLyric = null;
        for (var i = start; i < barCount; i++)
        {
            KaraokeContentSection section = new(i - start, 1);
            foreach (var element in songStructure.Structure.ElementAtOrDefault(i)?.Elements ?? [])
                AddElement(section, element, ref previousLyric);
            _sections.Add(section);
        }

        if (!_sections[^1].IsEmpty)
            _sections.Add(new(_sections[^1].Position + 1, 1));
    }

    public IReadOnlyList<IKaraokeContentSection> Sections => _sections;

    /// <summary>Creates the bar that counts in. In compound metres only the first beat of each group gets a
    /// number.</summary>
    private static KaraokeContentSection CreateCountingBar(
        float barPosition, float barDuration, TimeSignature timeSignature)
    {
        KaraokeContentSection section = new(barPosition, barDuration);
        for (var beat = 0; beat < timeSignature.Beats; beat++)
        {
            if (!timeSignature.IsCompound || timeSignature.GetBeatPattern(beat) != BeatEmphasisType.Weak)
            {
                section.ChordList.Add(new(
                    $"{section.ChordList.Count + 1}", barPosition + (float)beat / timeSignature.Beats,
                    barDuration / timeSignature.Beats - CountInGap));
            }
        }

        return section;
    }

    private static void AddElement(
        KaraokeContentSection section, SongStructure.StructureElement element, ref KaraokeContentLyric? previousLyric)
    {
        var content = element.Content ?? "";
        switch (element.Type)
        {
            case SongStructure.ElementType.TimeSignature:
                section.TimeSignature = new(content);
                break;
            case SongStructure.ElementType.Chord:
                AddChord(section, content, element.Start);
                break;
            case SongStructure.ElementType.Lyric:
                // A word that continues in the next piece ends with a hyphen.
                if (previousLyric?.Id == element.Id)
                    previousLyric.Text += " -";
                previousLyric = new(element.Id, content, element.Start, element.Duration);
                section.LyricList.Add(previousLyric);
                break;
        }
    }

    /// <summary>Adds a chord that lasts until the next one of its bar. A repeated chord isn't added again.</summary>
    private static void AddChord(KaraokeContentSection section, string name, float start)
    {
        var remaining = 1 - start;
        if (section.ChordList is [.., var previous])
        {
            if (previous.Id == name)
                return;
            previous.Duration -= remaining;
        }

        section.ChordList.Add(new(name, section.Position + start, remaining));
    }
}
