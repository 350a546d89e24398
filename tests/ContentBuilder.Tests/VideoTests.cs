/*
 * Films the scripts with Studio and checks the takes: length, fingerings, shots, captions and
 * loops. A take holds pictures at a fixed pace, captions with times in seconds, and the sound, so
 * times are multiplied by Film.Pace to find a picture. Other tests check the messages for faulty
 * scripts and that each video lesson has a script. The last one plays a packaged video in the
 * media player on the stage of the base class.
 */
using ContentBuilder.Chords;
using ContentBuilder.Documents;
using ContentBuilder.Videos;

namespace ContentBuilder.Tests;

public sealed class VideoTests : StageTest
{
    private static readonly Studio Studio = new(TestContent.Folder);

    public static TheoryData<string> Scripts => [.. Studio.Scripts.Select(static script => script.Id)];

    /// <summary>
    /// Scripts of single chords and patterns, and loops, belong to no lesson. They are therefore
    /// exempt from the length limit and from the comparison with the learning path.
    /// </summary>
    private static bool IsLesson(Script script) =>
        !script.IsLoop && !script.Id.StartsWith("chord-", StringComparison.Ordinal)
        && !script.Id.StartsWith("pattern-", StringComparison.Ordinal);

    /// <summary>The hand in the video holds the chord as in the diagrams.</summary>
    [Theory, MemberData(nameof(Scripts))]
    public void VideosHaveTheirLengthAndCorrectFingerings(string id)
    {
        var script = Studio.Scripts.Single(script => script.Id == id);
        var take = Studio.Film(script);
        // The baritone is found by its position, so it must stay the last tuning in the list.
        var tuning = script.IsBaritone ? Tuning.All[^1] : Tuning.Standard;
        if (IsLesson(script))
            Assert.InRange(take.Pictures.Count / (double)Film.Pace, 30, 90);
        // Lines and captions are paired by position.
        foreach (var (line, (_, end, _)) in script.Lines.Zip(take.Captions))
        {
            // Only a line whose last cue ends with a tilde is judged, by the last picture before
            // its caption ends. At 25 pictures a second, a caption that ends at 4 seconds leads to
            // picture 99. Pictures without a neck or a chord are passed over.
            if (line.Cues[^1].EndsWith('~')
                && take.Pictures[(int)(end * Film.Pace) - 1] is NeckPicture { Chord: not "" } neck)
            {
                var (first, second, third, fourth) = neck.Frets;
                // The four frets are joined to a text such as 0003 for C, the form in which the
                // shape gives them.
                Assert.Equal(tuning.Shape(ChordName.Parse(neck.Chord)).Frets, $"{first}{second}{third}{fourth}");
            }
        }
    }

    /// <summary>The barre of D7 stays for Bm. The finger on the A string lifts.</summary>
    [Fact]
    public void AFingerThatTheNextChordDoesNotNeedKeepsTheFormerColour()
    {
        var take = Studio.Film(Studio.Scripts.Single(static script => script.Id == "18-3"));
        // The last picture of each caption is compared, when the hand has reached its position.
        var pictures = take.Captions.Take(2)
            .Select(caption => Assert.IsType<NeckPicture>(take.Pictures[(int)(caption.End * Film.Pace) - 1])).ToArray();
        // At the end of the first caption only the middle finger is marked as leaving. At the end
        // of the second, neither is.
        Assert.Equal((false, true), (pictures[0].Fingers.Index.IsLeaving, pictures[0].Fingers.Middle.IsLeaving));
        Assert.Equal((false, false), (pictures[1].Fingers.Index.IsLeaving, pictures[1].Fingers.Middle.IsLeaving));
    }

    /// <summary>A picture that is shown for less than a second can't be recognised.</summary>
    [Theory, MemberData(nameof(Scripts))]
    public void EveryShotLastsAtLeastASecond(string id)
    {
        var pictures = Studio.Film(Studio.Scripts.Single(script => script.Id == id)).Pictures;
        // A cut is where the type of the picture changes. The beginning and the end count as cuts
        // too, so the first and last shots are measured as well. Three pictures of types A, A, B
        // give the cuts 0, 2, 3 and thus shots of 2 and 1 pictures. Neighbouring shots of the same
        // type count as one.
        int[] cuts = [0, .. Enumerable.Range(1, pictures.Count - 1)
            .Where(i => pictures[i].GetType() != pictures[i - 1].GetType()), pictures.Count];
        // Film.Pace pictures make one second.
        Assert.All(
            cuts.Zip(cuts.Skip(1)), static shot => Assert.InRange(shot.Second - shot.First, Film.Pace, int.MaxValue));
    }

    [Theory]
    [InlineData("1.1\n \n1.2\nStrum.|d", "line 2: .*blank")]
    [InlineData("1.1\nStrum.|d\n\n1.2\n", "line 4: .*no lines")]
    [InlineData("1.1\nStrum.", "line 2: .*All strings ring")]
    [InlineData("1.1\nStrum.|dance", "line 2: There is no cue 'dance'")]
    public void ExplainsAMistakeWithItsLine(string text, string message)
    {
        // ScriptCheck looks for path/videos.txt below the content folder, so the test builds that
        // structure.
        var content = Directory.CreateTempSubdirectory("videos");
        File.WriteAllText(Path.Combine(content.CreateSubdirectory("path").FullName, "videos.txt"), text);
        var mistake = Assert.Throws<FormatException>(() => new ScriptCheck(content.FullName).Open());
        Assert.Matches("^videos.txt, " + message, mistake.Message);
        content.Delete(recursive: true);
    }

    [Fact]
    public void EveryVideoLessonHasAScript()
    {
        var wanted = TestContent.Lessons.Modules.SelectMany(static module => module.Lessons
            .Where(static lesson => lesson.Kind == LessonKind.Video).Select(lesson => module.PlaceOf(lesson)));
        // Both lists are sorted and compared as a whole, so a missing script, a script without a
        // lesson and a duplicate all fail.
        Assert.Equal(wanted.Order(), Studio.Scripts.Where(IsLesson).Select(static script => script.Id).Order());
    }

    /// <summary>The page restarts the loop on each first beat.</summary>
    [Fact]
    public void StrummingLoopsStartWithAStrokeAndRepeatSmoothly()
    {
        foreach (var take in Studio.Scripts.Where(static script => script.IsLoop).Select(Studio.Film))
        {
            // Picture and sound must both last exactly 3 seconds, or they would drift apart with
            // each repetition.
            Assert.Equal((75, 3 * Track.Rate), (take.Pictures.Count, take.Sound.Length));
            // The stroke must be heard within the first tenth of a second.
            Assert.InRange(Track.Loudness(take.Sound.AsSpan(0, Track.Rate / 10)), 0.1, 1);
            Assert.Equal(0, Assert.IsType<StrumPicture>(take.Pictures[0]).HandAt);
            Rendered.AssertLoopsSmoothly(take.Sound);
        }
    }

    [Fact]
    public void TheMediaPlayerPlaysAVideo()
    {
        // The script is filmed again to know the length and captions that the packaged file should
        // have.
        var take = Studio.Film(Studio.Scripts.Single(static script => script.Id == "chord-C"));
        MediaPlayer player = new() { Screen = new() };
        // Requests for web media are answered from the rendered files, by file name alone, so no
        // network is needed. This must be set before the player opens the address.
        Host.Stage.OpenWebMedia = address =>
            Task.FromResult<Stream>(File.OpenRead(Rendered.PathOf("videos/" + Path.GetFileName(address))));
        Show(new SceneObject("Player") { player }, new SceneObject("Screen") { At(0, 0, 400, 300), player.Screen });
        player.Open("https://lessons.example/chord-C.avi", plays: true);
        // The tracks only appear once the file has been opened, and the next line needs the first
        // one.
        Host.WaitUntil(() => player.SubtitleTracks.Count > 0);
        player.ActiveSubtitles = player.SubtitleTracks[0];
        Assert.Equal(take.Pictures.Count / (double)Film.Pace, player.Duration, 0.05);
        // Stepping stops as soon as the last caption shows, so the player's time must then be
        // close to its start.
        Host.StepUntil(() => player.Subtitle == take.Captions[^1].Text);
        Assert.Equal(take.Captions[^1].Start, player.Time, 0.05);
    }
}
