/*
 * Listens to the practice recording of each song and checks that the chords of the score sound in
 * their bars. Sheet converts bars to seconds at the speed of the recording, and these times cut
 * the samples that ChordJudge hears.
 */
using ContentBuilder.Chords;
using ContentBuilder.Playing;
using Support.Measures;
using Support.Sounds;

namespace ContentBuilder.Tests;

public sealed class PracticeTests
{
    /// <summary>The recording plays the chords of the document, in the same bars.</summary>
    [Theory, MemberData(nameof(TestContent.SongIds), MemberType = typeof(TestContent))]
    public void RecognisesTheChordsOfEachRecordingInTime(int id)
    {
        // This must match the 85 in the file name, or the bars are cut at the wrong times.
        const double speed = 0.85;
        var score = TestContent.Songs.Scores.Single(score => score.Id == id);
        // Bar 0 and the last bar are not judged. With 5 bars the limit is 4, so bars 1 to 3 are
        // heard. At most 11 bars are judged, and the file is only unpacked up to the end of the
        // last one.
        var judgedBars = Math.Min(12, score.Bars.Length - 1);
        Sheet sheet = new(score, speed);
        var file = $"songs/{id}/PracticeFull-85.ogg";
        Assert.InRange(
            PackagedRecording.GetSeconds(file), Rendering.Margin + score.End / speed, (score.End + 2) / speed);
        Assert.All(Rendered.Remark(file, nameof(Figures.StrumsOff)),
            static seconds => Assert.InRange(seconds, -0.01, 0.01));
        var samples = Trial.Mono(Rendered.Recording(file, sheet.Second(judgedBars)));
        for (var bar = 1; bar < judgedBars; bar++)
        {
            var (start, end) = (sheet.Second(bar), sheet.Second(bar + 1));
            var sound = samples[(int)(start * Track.Rate)..(int)(end * Track.Rate)];
            // Only the first chord of the bar is sought, in the sound of the whole bar.
            var chord = score.Bars[bar].Chords[0].Name;
            Assert.True(double.IsFinite(new ChordJudge(sound, 60, 76).FindAcceptance(Tuning.Standard.Notes(chord))),
                $"{chord} in bar {bar}");
        }
    }
}
