/*
 * Holds the bars, chords and lyric pieces that the provider builds and exposes through the
 * interfaces. They stay mutable because a later element can change an earlier one: AddChord
 * shortens the chord before it, and AddElement marks a continued word.
 */
using Orvo.Music;

namespace Tirro.PlayAlong;

public sealed partial class SongStructureProvider
{
    private sealed class KaraokeContentSection(float position, float duration) : IKaraokeContentSection
    {
        public List<KaraokeContentChord> ChordList { get; } = [];

        public List<KaraokeContentLyric> LyricList { get; } = [];

        public float Position => position;

        public float Duration => duration;

        public TimeSignature? TimeSignature { get; set; }

        /// <summary>
        /// Ignores a time signature, so a last bar with nothing else counts as empty.
        /// </summary>
        public bool IsEmpty => ChordList.Count == 0 && LyricList.Count == 0;

        public IReadOnlyList<IKaraokeContentChord> Chords => ChordList;

        public IReadOnlyList<IKaraokeContentLyric> Lyrics => LyricList;
    }

    private sealed class KaraokeContentChord(string id, float position, float duration) : IKaraokeContentChord
    {
        public string Id => id;

        public float Position => position;

        /// <summary>
        /// Begins as the rest of the bar; chords at 0 and 0.5 end up with 0.5 each.
        /// </summary>
        public float Duration { get; set; } = duration;
    }

    private sealed class KaraokeContentLyric(int id, string text, float position, float duration) : IKaraokeContentLyric
    {
        /// <summary>The id of the word, which several pieces may share.</summary>
        public int Id => id;

        public string Text { get; set; } = text;

        public float Position => position;

        public float Duration => duration;
    }
}
