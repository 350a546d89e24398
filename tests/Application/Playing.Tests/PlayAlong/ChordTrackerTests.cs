using Orvo.Music.Instrument;
using Support.Sounds;
using Tirro.Model;
using Tirro.PlayAlong;
using Sound = Support.Sounds.Sound;

namespace Playing.Tests;

/// <summary>Counts the chords that a learner plays in a song.</summary>
public sealed class ChordTrackerTests : ApplicationTest
{
    private readonly KaraokeChordTracker _tracker = new() { LowNoteLimit = 60, HighNoteLimit = 76 };

    public ChordTrackerTests()
    {
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        StringInstrumentDefinition ukulele = new();
        ukulele.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "chords-standard.xml")));
        _tracker.SetInstrumentDefinition(ukulele);
    }

    private void Play(string chord)
    {
        FeedStrum(chord);
        Host.Step(60);
    }

    private void FeedStrum(string chord) =>
        Host.PlayIntoMicrophone(Path.Combine(Folders.Packaged, "sounds", "strums", chord + "-down.wav"));

    [Fact]
    public void CountsAnExpectedChordOnceWhenItIsHeard()
    {
        Show(new SceneObject("Tracker") { _tracker });
        _tracker.SetTargetChord("C");
        Assert.IsType<InvalidOperationException>(_tracker.CompleteSong().Error);
        _tracker.Begin("101");
        _tracker.SetTargetChord("C");
        Play("C");
        Play("C");
        _tracker.SetTargetChord("G7");
        Play("F");
        _tracker.SetTargetChord("H");
        _tracker.SetTargetChord("C");
        Play("Bb");
        _tracker.SetTargetChord("F");
        Play("F");
        var played = _tracker.CurrentChordDatapoint;
        Assert.Equal(["C", "G7", "H", "F"], played.labels);
        Assert.Equal([1, 0, 0, 1], played.repetitions);
        Assert.Equal([2, 1, 1, 1], played.totalChords);
        Assert.Equal([0.5f, 0, 0, 1], played.percentages);
        Assert.Single(Host.Log, static line => line.Text.Contains("no chord 'H'"));
    }

    /// <summary>G7 has all notes of G, and one more.</summary>
    [Theory]
    [InlineData("G", true)]
    [InlineData("G7", false)]
    public void TheRingFillsOnlyForTheRightChord(string played, bool isFull)
    {
        Show(new SceneObject("Tracker") { _tracker });
        _tracker.Begin("101");
        _tracker.SetTargetChord("G");
        var completeness = 0f;
        _tracker.OnUpdateCompleteness.AddListener(part => completeness = Math.Max(completeness, part));
        Play(played);
        Assert.Equal(isFull ? 1 : 0, Math.Min(1, completeness));
    }

    /// <summary>Right after a strum, its chord isn't heard yet, and doesn't count for the bar before either.</summary>
    /// <param name="frames">From the last strum of the previous bar.</param>
    /// <param name="strummed">The chord in the next bar; null if the learner lets the last one ring.</param>
    /// <param name="counted">The number of chords that count in both bars.</param>
    /// <param name="length">The frames of the next bar. In a short one, nobody can wait for another strum.</param>
    [Theory]
    [InlineData(30, "C", 2)]
    [InlineData(30, "F", 1)]
    [InlineData(30, null, 2)]
    [InlineData(13, "C", 1)]
    [InlineData(13, "F", 0)]
    [InlineData(13, null, 1)]
    [InlineData(18, null, 2, 20)]
    public void ARingingChordCountsForTheNextBarUnlessAnotherIsStrummed(
        int frames, string? strummed, int counted, int length = 60)
    {
        Show(new SceneObject("Tracker") { _tracker });
        _tracker.Begin("101");
        _tracker.SetTargetChord("C");
        FeedStrum("C");
        Host.Step(frames);
        _tracker.SetTargetChord("C");
        if (strummed is not null)
            FeedStrum(strummed);
        Host.Step(length);
        Assert.Equal([counted], _tracker.CurrentChordDatapoint.repetitions);
    }

    /// <summary>Each strum has two notes of C, and together they have all.</summary>
    [Fact]
    public void WrongStrumsAreNoPlucks()
    {
        Show(new SceneObject("Tracker") { _tracker });
        _tracker.AcceptsPlucks = true;
        _tracker.Begin("122");
        _tracker.SetTargetChord("C");
        Play("Am");
        Play("Cm");
        Assert.Equal([0], _tracker.CurrentChordDatapoint.repetitions);
    }

    /// <summary>All strings still ring when the last one is plucked, as after a strum.</summary>
    [Fact]
    public void QuickPlucksAreNoStrum()
    {
        string[] chords = ["C", "F", "G7", "Am", "G", "A7"];
        Show(new SceneObject("Tracker") { _tracker });
        _tracker.AcceptsStrums = false;
        _tracker.AcceptsPlucks = true;
        _tracker.Begin("122");
        foreach (var (seed, chord) in chords.Index())
        {
            _tracker.SetTargetChord(chord);
            var sound = Sound.Silence(2);
            foreach (var (i, note) in _tracker.GetPitchesForChord(chord).Index())
            {
                Pluck pluck = new() { Note = note, Seconds = 2, Seed = i };
                sound.Add(new NylonStrings(seed).Play(pluck).WithStruckLevel(0.04), 0.25 * i);
            }

            Host.PlayIntoMicrophone(sound);
            Host.Step(150);
        }

        Assert.Equal(chords, _tracker.CurrentChordDatapoint.labels);
        Assert.All(_tracker.CurrentChordDatapoint.repetitions, static heard => Assert.Equal(1, heard));
    }

    [Fact]
    public void StoresTheResultInTheHistory()
    {
        Open();
        Host.Stage.Scenes.Persistent.Add(new SceneObject("Tracker") { _tracker });
        _tracker.Begin("102");
        _tracker.SetTargetChord("F");
        Play("F");
        var stored = _tracker.CompleteSong();
        Host.WaitUntil(() => stored.IsResolved);
        var history = CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints;
        Assert.Equal(("102", 1f), (Assert.Single(history).songId, history.Single().percentages[0]));
    }
}
