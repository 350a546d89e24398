/*
 * Stacks chord markers over a line of lyrics in a row of fixed height, which is built once and
 * filled by Show with the section it is to display.
 */
using Tirro.PlayAlong;
using Tirro.UI;

namespace Spare;

/// <summary>A bar of the simple view: its chords above its lyrics.</summary>
internal sealed class KaraokeScrollingPlaybackSection : ScrollingPlaybackSection
{
    private const float Height = 64;

    public KaraokeScrollingPlaybackSection() : base(new("Bar") { Anchored.Top(Height), new Group() })
    {
        Object.Add(Chords.Object);
        Object.Add(Lyrics.Object);
    }

    public KaraokeScrollingPlaybackChords Chords { get; } = new();

    public KaraokeScrollingPlaybackLyrics Lyrics { get; } = new(Anchored.Bottom(24));

    public void Show(int index, IKaraokeContentSection section, float width)
    {
        Object.Name = $"Bar {index}";
        Chords.Show(section.Chords, width);
        Lyrics.Content = section.Lyrics;
        // Chords.Show resets its own phases, but new lyrics keep the old highlight width until it
        // is cleared here.
        Lyrics.Phase = 0;
    }
}
