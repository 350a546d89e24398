/*
 * Checks how cards are rated and scheduled, and how the players and the chord view built around
 * them behave. A card acts as a value: Present and Update return its next state, which the tests
 * feed back in or submit to a pool. The view is driven through button clicks, with a counting
 * player in place of real sound.
 */
using Tirro.EarTraining;

namespace Spare.Tests;

public sealed class FlashcardTests : StageTest
{
    /// <summary>
    /// At 4.5 seconds a right answer has lost 1.875 of its 5 points. At that rate it would be below
    /// zero by 9 seconds, but it still earns 1.25, while a wrong answer gets 0 even when it is
    /// quick.
    /// </summary>
    [Theory]
    [InlineData(true, 3, 5)]
    [InlineData(true, 4.5, 3.125)]
    [InlineData(true, 9, 1.25)]
    [InlineData(false, 3, 0)]
    public void RatesAnAnswerByItsTime(bool isRight, float seconds, float quality) =>
        Assert.Equal(quality, new SpacedFlashcard("", "", "").CalculateQuiality(isRight, seconds));

    [Fact]
    public void ReturnsDueCardsFirst()
    {
        SpacedFlashcardPool pool = new();
        var now = Host.Stage.Clock.LocalNow.DateTime;
        // This card has been due for longer, but it has no views, so the seen one goes first.
        pool.AddFlashcard(new("new", "", "", NextPresentation: now.AddDays(-2)));
        pool.AddFlashcard(new("seen", "", "", NextPresentation: now.AddDays(-1), Views: 1));
        Assert.Equal("seen", pool.GetFlashcard()?.ID);
        // The same ID replaces the stored card. It is now due tomorrow, which leaves the new one.
        pool.SubmitFlashcard(new("seen", "", "", NextPresentation: now.AddDays(1), Views: 2));
        Assert.Equal("new", pool.GetFlashcard()?.ID);
    }

    [Fact]
    public void AKnownCardReturnsAtGrowingIntervals()
    {
        SpacedFlashcard card = new("", "", "");
        List<double> days = [];
        // The third interval is 2.8 times the second: 6 * 2.8 = 16.8. A miss brings the card back
        // after 0.1 days, and the next right answer starts again at one day.
        foreach (var isKnown in new[] { true, true, true, false, true })
        {
            card = card.Present().Update(isKnown);
            days.Add(Math.Round((card.NextPresentation - card.CurrentPresentation).TotalDays, 2));
        }

        Assert.Equal([1, 6, 16.8, 0.1, 1], days);
    }

    [Fact]
    public void OnePlayerOfAGroupPlaysAtATime()
    {
        AudioClipPlayer first = new() { Group = "chords" }, second = new() { Group = "chords" }, other = new();
        AudioClipPlayer[] players = [first, second, other];
        Show(players.Select(static player => new SceneObject("Player") { player }));
        foreach (var player in players)
        {
            // One second at a constant level, so the average is 0.5 wherever it is measured.
            player.AudioClip = new(Enumerable.Repeat(0.5f, 44100).ToArray(), 1, 44100);
            player.Play();
        }

        // Starting the second player stops the first, as they share a group; the third has no
        // group and plays on.
        Assert.Equal((false, true, true), (first.IsPlaying, second.IsPlaying, other.IsPlaying));
        Assert.Equal(0.5f, second.GetAverageLevel(0.5f, 1));
    }

    [Fact]
    public void JudgesACompleteSequence()
    {
        CountingPlayer player = new();
        FlashcardChordSequenceView view = new(player, judgesAtEnd: true);
        view.SetValue(new(new("", "Card", ""), true, [], ["I", "V"], [], ["I", "V"]));
        view.Object.Add(At(20, 20, 372, 400));
        Show(view.Object);
        Assert.Equal(0, player.Plays);
        Click("Continue", "I", "V", "V");
        Assert.Equal((1, true), (player.Plays, view.Value?.IsCorrect));
        Assert.True(IsSeen("That's it."));

        // A quick answer is judged while the last result still fades.
        Click("Clear", "V", "V");
        Assert.True(IsSeen("Nearly. Listen again."));
        Click("Clear", "I", "V");
        Host.Step(60);
        Assert.Equal((true, false), (IsSeen("That's it."), IsSeen("Nearly. Listen again.")));

        void Click(params string[] buttons)
        {
            foreach (var button in buttons)
            {
                Host.Click(button);
                Host.Step(5);
            }
        }

        bool IsSeen(string text) => view.Object.GetAllBelow<TextLabel>().Any(label => label.Text == text);
    }

    [Fact]
    public async Task AMissingSoundThrowsOnlyInTheTestPlayer()
    {
        SampleBank bank = new("bank") { SlicesClip = new(new float[4410], 1, 44100) };
        bank.GenerateSlices();
        AsyncAudioProcessor.Track track = new(bank, ["missing"]);
        var clip = new AsyncAudioProcessor([track]).GetAudioClip();
        var tested = new AsyncAudioTestPlayer(track).GetAudioClip();
        // A faulted task counts as completed too, so the wait also ends for the test player.
        Host.WaitUntil(() => clip.IsCompleted && tested.IsCompleted);
        Assert.Null(await clip);
        await Assert.ThrowsAsync<InvalidOperationException>(() => tested);
    }

    private sealed class CountingPlayer : ISynthAudioPlayer
    {
        public int Plays { get; private set; }

        public void Play() => Plays++;

        public Task<SoundClip?> GetAudioClip() => Task.FromResult<SoundClip?>(null);

        public void SetSequence(int trackIndex, string[] sequence) { }

        public void SetTracks(IReadOnlyList<SamplerSequence> samplerSequences) { }
    }
}
