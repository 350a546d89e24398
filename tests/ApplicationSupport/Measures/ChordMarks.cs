using Support.Sounds;
using Tirro.PlayAlong;

namespace Support.Measures;

/// <summary>Measures how precisely the page of a song highlights its chords, by the sound of the loudspeaker. The
/// recording needs an accent on the first beat of each bar.</summary>
internal sealed class ChordMarks(HeadlessHost host)
{
    /// <summary>The maximum distance in frames between a highlight and its beat.</summary>
    private const int Reach = Mixer.Rate / 10;

    private readonly float[] _accent = Clicks.Get("accent");

    private TirrookeViewContent Page => host.Stage.Scenes.Find<TirrookeViewContent>()
        ?? throw new InvalidOperationException("No song is open.");

    /// <summary>Returns the delays of the next highlights after their beats, in milliseconds.</summary>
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

    /// <summary>Whether a chord is on the first beat of a bar. Positions below 0 are the count-in, which has other
    /// sounds.</summary>
    private bool BeginsBar((int Section, int Chord) place) =>
        Page.Content!.Sections[place.Section].Chords[place.Chord].Position is >= 0 and var bar && bar % 1 == 0;
}
