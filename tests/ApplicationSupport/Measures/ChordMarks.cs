using Support.Sounds;
using Tirro.PlayAlong;

namespace Support.Measures;

/// <summary>Watches the page of a song mark its chords, and listens to the loudspeaker meanwhile. The recording has to
/// have an accent on the first beat of each bar.</summary>
internal sealed class ChordMarks(HeadlessHost host)
{
    /// <summary>As far as a mark may be from its beat to be found.</summary>
    private const int Reach = Mixer.Rate / 10;

    private readonly float[] _accent = Clicks.Get("accent");

    private TirrookeViewContent Page => host.Stage.Scenes.Find<TirrookeViewContent>()
        ?? throw new InvalidOperationException("No song is open.");

    /// <summary>By how many milliseconds each of the next marks comes after the beat is heard.</summary>
    public IReadOnlyList<double> Watch(int marks)
    {
        List<long> marked = [];
        var first = host.Stage.Mixer.NextFrame;
        host.PlayedSamples = [];
        var shown = Page.Follower.Rows.ActiveChord;
        while (marked.Count < marks)
        {
            // The picture belongs to the moment at which the frame begins.
            var moment = host.Stage.Mixer.NextFrame - first;
            host.StepWithoutDrawing();
            var now = Page.Follower.Rows.ActiveChord;
            if (now == shown)
                continue;
            shown = now;
            if (BeginsBar(now) && moment > Reach)
                marked.Add(moment);
        }

        while (host.Stage.Mixer.NextFrame - first < marked[^1] + 2 * Reach)
            host.StepWithoutDrawing();
        var heard = host.PlayedSamples;
        host.PlayedSamples = null;
        return [.. marked.Select(at => 1000.0 * (at - Clicks.Find(_accent, heard, (int)at, Reach)) / Mixer.Rate)];
    }

    /// <summary>What counts in lies before 0, and sounds otherwise.</summary>
    private bool BeginsBar((int Section, int Chord) place) =>
        Page.Content!.Sections[place.Section].Chords[place.Chord].Position is >= 0 and var bar && bar % 1 == 0;
}
