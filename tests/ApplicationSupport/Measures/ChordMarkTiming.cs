using Support.Sounds;
using Tirro.PlayAlong;

namespace Support.Measures;

/// <summary>Measures how long after each beat a song's page marks the chord. The recording must have an accent on the
/// first beat of each bar.</summary>
internal sealed class ChordMarkTiming(HeadlessHost host)
{
    /// <summary>The largest measurable distance between a mark and its beat, in sample frames.</summary>
    private const int MaxDistance = Mixer.Rate / 10;

    private readonly float[] _accent = Clicks.Load("accent");

    private TirrookeViewContent Page => host.Stage.Scenes.Find<TirrookeViewContent>()
        ?? throw new InvalidOperationException("No song is open.");

    /// <summary>Returns the delay of each of the next marks after its beat, in milliseconds.</summary>
    public IReadOnlyList<double> MeasureDelays(int marks)
    {
        List<long> marked = [];
        var first = host.Stage.Mixer.NextFrame;
        host.PlayedSamples = [];
        var shown = Page.Follower.Rows.ActiveChord;
        while (marked.Count < marks)
        {
            // The frame shows the time at which it began.
            var moment = host.Stage.Mixer.NextFrame - first;
            host.StepWithoutDrawing();
            var now = Page.Follower.Rows.ActiveChord;
            if (now == shown)
                continue;
            shown = now;
            if (BeginsBar(now) && moment > MaxDistance)
                marked.Add(moment);
        }

        while (host.Stage.Mixer.NextFrame - first < marked[^1] + 2 * MaxDistance)
            host.StepWithoutDrawing();
        var heard = host.PlayedSamples;
        host.PlayedSamples = null;
        return [.. marked.Select(at => 1000.0 * (at - Clicks.Find(_accent, heard, (int)at, MaxDistance)) / Mixer.Rate)];
    }

    /// <summary>The count-in is before 0, and has another click.</summary>
    private bool BeginsBar((int Section, int Chord) place) =>
        Page.Content!.Sections[place.Section].Chords[place.Chord].Position is >= 0 and var bar && bar % 1 == 0;
}
