/*
 * Checks the tabs of a song in the running application, and the strumming that they show without
 * it. The first two tests switch between the tabs and compare address, position and place on the
 * screen. The others build a SongStrumming with Create from a minimal Song and a fixed pattern of
 * eight strokes, and compare its signs and its name.
 */
using Modules.Content.Music;
using Orvo.Music;
using Orvo.Music.Instrument;
using Orvo.Music.Strum;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Playing.Tests;

public sealed class SongTabsTests : SongPageTest
{
    [Theory]
    [InlineData("karaoke/101/player/?collection=module_1&lesson_number=6&module_number=1")]
    [InlineData("lesson/5-5?collection=module_2_5&lesson_number=5&module_number=5")]
    public void ReturningFromAnotherTabRestoresTheLesson(string lesson)
    {
        Open(lesson);
        // Marks the tutorial of the strumming page as seen, before that page is opened for the
        // first time.
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            TirrookeData = model.TirrookeData with { StrummingTutorialShown = true },
        });
        Play();
        Host.PlayUntil(Transport, 2);
        Host.Click("Strum tab");
        Host.WaitFor("Strokes");
        Host.Step(30);
        Assert.StartsWith("karaoke/101/strum", RouterSingleton.CurrentUrl, StringComparison.Ordinal);
        Host.Click("Chords tab");
        Host.WaitFor("Chord buttons");
        Host.Step(30);
        Host.Click("Song tab");
        // The song had been played up to position 2. A position beyond 1 without pressing Play
        // shows that the place was restored along with the page.
        Host.StepUntil(() => HasSong && Transport.Position > 1);
        Assert.Equal(lesson, RouterSingleton.CurrentUrl);
        // The tabs are not added to the history.
        Assert.Equal("home/", RouterSingleton.PreviousUrl);
    }

    [Theory]
    [InlineData(412, 892)]
    [InlineData(1366, 768)]
    [InlineData(892, 412)]
    [InlineData(850, 560)]
    public void TheTabsKeepTheirPositionOnEveryPage(int width, int height)
    {
        Host.Stage.ResizeSurface(width, height, 1);
        Open();
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            TirrookeData = model.TirrookeData with { StrummingTutorialShown = true },
        });
        Host.StepUntil(() => HasSong);
        Host.Step(60);
        // Measured once on the song page, so that small shifts from tab to tab can't add up
        // unnoticed.
        var position = Host.Find("Song tabs").Rect.WorldMiddle;
        foreach (var (tab, part) in new[] { ("Strum tab", "Strokes"), ("Chords tab", "Chord buttons") })
        {
            Host.Click(tab);
            Host.WaitFor(part);
            Host.Step(60);
            Assert.InRange(Vector2.Distance(position, Host.Find("Song tabs").Rect.WorldMiddle), 0, 0.01f);
        }
    }

    /// <summary>
    /// A bar of 2/4 takes half of the eight strokes, so bar 1 begins with the fifth: ". U D U". A
    /// bar in another metre than the song's falls back to a downstroke on each beat, even if the
    /// song is picked. Otherwise picking gives string numbers, with G C E A as 1 to 4, and
    /// left-handed learners see them mirrored: 1 becomes 4.
    /// </summary>
    [Theory]
    [InlineData("4/4", "4/4", "", 0, "D . D U . U D U")]
    [InlineData("4/4", "4/4", "", 3, "D . D U . U D U")]
    [InlineData("2/4", "2/4", "", 1, ". U D U")]
    [InlineData("4/4", "3/4", "", 1, "D . D . D .")]
    [InlineData("3/4", "3/4", "G C E A E C", 1, "1 2 3 4 3 2")]
    [InlineData("3/4", "3/4", "G C E A E C", 1, "4 3 2 1 2 3", true)]
    [InlineData("3/4", "4/4", "G C E A E C", 1, "D . D . D . D .")]
    public void ShowsTheStrummingOfEachBar(
        string song, string bar, string picking, int number, string expected, bool isLeftHanded = false)
    {
        var strumming = Create(song, picking, TuningType.Standard, isLeftHanded);
        Assert.Equal(expected, string.Join(' ', strumming.GetSigns(number, new(bar)).Select(static sign => sign switch
        {
            "" => ".",
            "arrow-down" => "D",
            "arrow-up" => "U",
            _ => sign.Replace("string-", ""),
        })));
    }

    /// <summary>
    /// The notes of the picking are written for standard tuning and are moved to the same string of
    /// the learner's. In D tuning each rises by two semitones, so G C E A becomes A D F♯ B. Without
    /// picking the name of the pattern is used, whatever the tuning.
    /// </summary>
    [Theory]
    [InlineData("", TuningType.D, "Island strum")]
    [InlineData("G C E A E C", TuningType.Standard, "Picked G C E A E C")]
    [InlineData("G C E A E C", TuningType.D, "Picked A D F♯ B F♯ D")]
    [InlineData("G C E A E C", TuningType.Baritone, "Picked D G B E B G")]
    public void NamesTheStringsOfTheLearnersTuning(string picking, TuningType tuning, string name) =>
        Assert.Equal(name, Create("3/4", picking, tuning).Name);

    private static SongStrumming Create(string metre, string picking, TuningType tuning, bool isLeftHanded = false)
    {
        const StrokeType down = StrokeType.Downstroke, up = StrokeType.Upstroke, none = StrokeType.None;
        StrokeType[] island = [down, none, down, up, none, up, down, up];
        // Removing empty entries turns "" into an empty list, which stands for a song without
        // picking. A plain split would give one string without a name.
        return new(
            new Song(new(metre), picking.Split(' ', StringSplitOptions.RemoveEmptyEntries)),
            new StrummingPattern(island.Select(static stroke => new Stroke(stroke, 1)), 4, "Island strum"), tuning,
            isLeftHanded);
    }

    /// <summary>
    /// Varies in metre and picking only. The other attributes are constant.
    /// </summary>
    private sealed record Song(TimeSignature TimeSignature, IReadOnlyList<string> Picking) : ISongMusicAttributes
    {
        public List<string> Chords => [];
        public IReadOnlyDictionary<string, int>? ChordOccurrences => null;
        public string? Strum => null;
        public float Tempo => 90;
        public KeySignature? KeySignature => null;
    }
}
