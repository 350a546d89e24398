/*
 * Follows a song past its last bar: the question how it went, the saved rating and chord history,
 * and the result with its praise, reason and advice. Some tests play a whole song on the page,
 * where SkimSong() shortens the way to the end. Those that need a learner call PlayToFirstChord()
 * and then StrumExpectedChord(), which sends synthetic ukulele sounds into the microphone while a
 * chord is expected. Others feed a Playthrough directly with chords, strums and times, or let
 * ShowEnd() display the end screen for made-up counts. Count() reduces a datapoint to the chords
 * heard and the chords due, the pair that most of the assertions about hearing compare.
 */
using Modules.Audio;
using Modules.Audio.Chords;
using Support.Sounds;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>The rating and the result after the last bar.</summary>
public sealed class SongEndTests : SongPageTest
{
    [Theory]
    [InlineData(412, 892)]
    [InlineData(892, 412)]
    public void AsksForARatingAndShowsTheResult(int width, int height)
    {
        Host.Resize(width, height);
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        // Position 1.1 is just past the first bar, so exactly one chord has come to its end before
        // the rest is skipped.
        Host.PlayUntil(Transport, 1.1f);
        Host.SkimSong();
        Host.Step(60);
        Assert.False(Transport.Transporting);
        Host.WaitFor("You'll find it under Songs, by its stars.");
        // The question adapts to a resized window.
        foreach (var (across, high, least) in new[] { (360, 640, 60), (800, 600, 72), (width, height, 50) })
        {
            Host.Resize(across, high);
            Host.Step(2);
            var (sheet, answer) =
                (Host.Find("How did it go").Rect.WorldCorners(), Host.Find("Getting there").Rect.WorldCorners());
            // The top of the sheet must lie in the upper half of the window but 30 units below its
            // edge: between 300 and 570 for a height of 600.
            Assert.InRange(sheet[1].Y, high / 2, high - 30);
            Assert.InRange(answer[0].X, 0, answer[2].X);
            Assert.InRange(answer[2].X, 0, across);
            // The height of an answer has a lower bound for each window, so that it can still be
            // tapped, and 100 as the common upper bound.
            Assert.InRange(answer[1].Y - answer[0].Y, least, 100);
        }

        Host.Click("Getting there");
        // While it closes, the question accepts no other answer.
        Host.Click(Host.Find("Nailed it, start to finish").Rect.WorldMiddle);
        Host.Step(90);
        var model = CoreModelLocator.CoreModel.Value;
        // "Getting there" stands for two stars. The hasty click on the better answer must not have
        // replaced it.
        Assert.Equal(2, model.ProgressionData.SongSelfAssessmentEvents["101"].starAmount);
        // Only the first chord was due until its end. The learner skipped the others.
        Assert.Equal(1, Assert.Single(model.ChordHistory.HistoryDatapoints).totalChords.Sum());
        Host.Click("More results");
        Host.Step(60);
        Host.WaitFor("This song");
        Host.Click("back");
        Host.Step(30);
        // The way back from the detailed results loads the song page again, so the test waits for
        // the song before it uses the end screen's button.
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Host.Click("Play again");
        Host.Step(30);
        Assert.Null(Host.Stage.Scenes.Find("End screen"));
        Assert.True(Transport.Counting);
    }

    /// <summary>Half of the song is enough, wherever the learner jumps.</summary>
    [Theory]
    [InlineData(0.4f, 0)]
    [InlineData(0.6f, 1)]
    public void JumpingToTheEndDoesNotPlayTheSong(float playedShare, int plays)
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.PlayUntil(Transport, 1.1f);
        var completed = 0;
        // Counts completions from here on. The number has to agree with the history and with
        // whether the rating is asked for.
        Player.SceneData.OnCompleteSong.AddListener(_ => completed++);
        Host.SkimSong(playedShare * Transport.Duration);
        // Jumps to the right end of the slider, two units inside it. At this point 0.4 or 0.6 of
        // the song has been played, and the skipped rest must not add to that share.
        Host.Click(Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners()[3] + new Vector2(-2, 5));
        Host.Step(60);
        Assert.Equal(plays, completed);
        Assert.Equal(plays, CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints.Count());
        Assert.Equal(plays > 0, Host.Stage.Scenes.Find("Self-assessment") is not null);
        // A song that counts ends with the rating, which other tests cover. One that doesn't count
        // goes straight to the end screen, and the lines below continue from there.
        if (plays > 0)
            return;
        Assert.Equal("That's the last bar.", Host.Find("How it went").GetBelow<TextLabel>()?.Text);
        Assert.Equal("Play most of the song, and it counts.", Host.Find("Summary").Get<TextLabel>()?.Text);
        Host.Click("Play again");
        Host.Step(30);
        Assert.True(Transport.Counting);
        Host.StepQuicklyUntil(() => Transport.Transporting);
        Host.SkimSong();
        Host.WaitFor("Self-assessment");
        // The second round is played in full and counts once. The round before it leaves nothing
        // behind that would count as well.
        Assert.Equal(1, completed);
    }

    [Fact]
    public void RepeatingTheLastPartPlaysTheSong()
    {
        Open();
        Play();
        var completed = 0;
        Player.SceneData.OnCompleteSong.AddListener(_ => completed++);
        // Each round plays from 0.7 of the song to two bars before its end. In a song of 30 bars
        // that is 7 bars, so 14 after two rounds, which is less than half, and 21 after three.
        // Bars that are repeated add to the share again.
        for (var i = 0; i < 3; i++)
        {
            Assert.Equal(0, completed);
            // These three calls are what a drag of the slider does: hold the song, move it, and
            // let it go on from there.
            Player.SongTransport.BeginPositionChange();
            Player.SongTransport.UpdatePositionChange(0.7f * Transport.Duration);
            Player.SongTransport.EndPositionChange();
            Host.SkimSong(Transport.Duration - 2);
        }

        Assert.Equal(1, completed);
    }

    [Fact]
    public void SkippingTheRatingOfALinkedSongShowsTheResult()
    {
        // Starts on the home page with the tutorial marked as shown, so that neither it nor the
        // question for the microphone comes between the link and the song.
        Open("home/", static model => model with { TirrookeData = model.TirrookeData with { TutorialShown = true } });
        Host.Stage.MicrophoneConsent.IsGiven = true;
        RouterSingleton.HandleLink(Address);
        Play();
        Host.SkimSong();
        Host.Step(60);
        // With the keyboard, the answers are reached first.
        Host.PressKey(Key.Tab);
        Assert.Equal("Nailed it, start to finish", (Host.Stage.Keys.Focused as Component)?.Object.Name);
        Host.Click("Skip");
        Host.WaitFor("End screen");
        Host.Step(30);
        Host.Click("close");
        Host.Step(60);
        // Closing the result has to lead back to where the link was opened, and the song page has
        // to be gone from the scene.
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        Assert.Null(Host.Stage.Scenes.Find<TirrookeViewContent>());
    }

    [Fact]
    public void JumpingBackFromTheLastBarSkipsTheRating()
    {
        Open();
        Play();
        var (position, duration) = (Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners(), Transport.Duration);
        // Turns a position into a part of the slider. With a duration of 20 bars, 18.9 / 20 =
        // 0.945 lands 1.1 bars before the end, just ahead of the last bar at 19.
        Host.Click(Vector2.Lerp(position[0], position[2], (duration - 1.1f) / duration));
        // Pressed in the frame in which the last bar begins.
        Host.PlayUntil(Transport, duration - 1.006f);
        // The press jumps to the end and holds the song there. The rating must not appear during
        // the hold, as the learner then drags back to the middle and plays on.
        Host.Press(position[2] - new Vector2(5, 5));
        Host.Step(20);
        Host.MoveTo((position[0] + position[2]) / 2);
        Host.Release((position[0] + position[2]) / 2);
        Host.Step(30);
        Assert.True(Transport.Transporting);
        Assert.Null(Host.Stage.Scenes.Find("Self-assessment"));
    }

    /// <summary>The learner leaves by pressing a key twice, or by a link.</summary>
    [Fact]
    public void APageOpenedAfterSkippingTheRatingStaysOpen()
    {
        Open("play/");
        Host.Step(30);
        RouterSingleton.PushUrl(Address);
        Play();
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Skip");
        // Leaves at once, while the skipped question is still closing. What the song page does
        // after that must not navigate away from the tuner.
        RouterSingleton.PushUrl("tune/");
        Host.Step(60);
        Assert.Equal("tune/", RouterSingleton.CurrentUrl);
    }

    /// <summary>The strings have sunk overnight, or all chords are wrong.</summary>
    [Theory]
    [InlineData(-0.8, "Your strings have moved.", "tune/")]
    [InlineData(2, "Practise C and G7 slowly. Then play it once more.", "practice/chord/")]
    public void AdvisesWhatHelpsIfNoChordWasRight(double sharp, string advice, string page)
    {
        var tracker = PlayToFirstChord(Address + "?lesson_number=1");
        // All strings are shifted alike. At -0.8 semitones the chord is right but flat, which
        // points to the tuning. At 2 semitones a C sounds as a D, a proper chord but the wrong
        // one, which points to practice.
        StrumExpectedChord(tracker, 8, sharp);
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(90);
        Assert.StartsWith(advice, Host.Find("Advice").GetBelow<TextLabel>()!.Text);
        // The main button is the upper one.
        Assert.True(Host.Find("Play again").Rect.WorldMiddle.Y > Host.Find("Leave").Rect.WorldMiddle.Y);
        Host.Click("Advice");
        Host.Step(60);
        Assert.StartsWith(page, RouterSingleton.CurrentUrl);
        // Going back from the advised page has to show the result again and not a fresh start of
        // the song.
        RouterSingleton.GoBack();
        Host.WaitFor("End screen");
    }

    [Fact]
    public void PlayingAPausedSongAtItsEndStartsOver()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 1.1f);
        Host.Click("Play");
        // Eight jumps are 80 seconds, enough to bring the paused song to its end.
        for (var i = 0; i < 8; i++)
            Host.Click("forward-10");
        var completed = 0;
        Player.SceneData.OnCompleteSong.AddListener(_ => completed++);
        // Play at the end begins a new round with its count-in. The jumps have not played the
        // song, so there must be neither a completion nor a question.
        Host.Click("Play");
        Host.Step(60);
        Assert.Equal((true, 0), (Transport.Counting, completed));
        Assert.Null(Host.Stage.Scenes.Find("Self-assessment"));
    }

    [Fact]
    public void ReportsOpenStrings()
    {
        var tracker = PlayToFirstChord();
        for (var i = 0; i < 6; i++)
        {
            // Strums the open strings without any fretted chord. The index varies the sound from
            // strum to strum, so that the result doesn't hang on one sample.
            Host.PlayIntoMicrophone(Strum.Play(Strum.Standard, new NylonStrings(i).Play, 1.2, i).WithStruckLevel(0.05));
            Host.Step(72);
        }

        // Checks the reason during the song first. If this holds and the summary below is wrong,
        // the mistake is in the end screen and not in the listening.
        Assert.Equal(StrumFault.OpenStrings, tracker.CurrentPlaythrough?.MainFault?.Fault);
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(90);
        Assert.StartsWith("We heard open strings.", Host.Find("Summary").Get<TextLabel>()!.Text);
        Host.Click("Advice");
        Host.Step(60);
        Assert.StartsWith("practice/chord/?chords=C%2c", RouterSingleton.CurrentUrl);
    }

    /// <summary>The same fault has another name for each chord.</summary>
    [Theory]
    [InlineData(StrumFault.StringOutOfTune, 64, StrumFault.StringOutOfTune, 0, StrumFault.StringOutOfTune, 64)]
    [InlineData(StrumFault.StringOutOfTune, 64, StrumFault.StringOutOfTune, 60, StrumFault.OutOfTune, 0)]
    [InlineData(StrumFault.NoLowG, 55, StrumFault.OtherG, 55, StrumFault.OtherG, 55)]
    [InlineData(StrumFault.QuietString, 60, StrumFault.TouchedString, 60, StrumFault.QuietString, 60)]
    [InlineData(StrumFault.QuietString, 60, StrumFault.QuietString, 64, null, 0)]
    [InlineData(StrumFault.None, 0, StrumFault.OpenString, 64, null, 0)]
    public void TheMostFrequentFaultIsTheReason(
        StrumFault first, int atFirst, StrumFault then, int atThen, StrumFault? reason, int at)
    {
        Playthrough round = new("101", default);
        for (var i = 0; i < 4; i++)
        {
            // Both faults occur once per chord and so equally often, and the result depends on
            // which names belong together. A string out of tune at 64 and one without a known note
            // join to 64. At 64 and 60 they become OutOfTune without a string. Quiet strings at 60
            // and 64 don't join, and there is no reason.
            round.Expect("C", i);
            round.CountStrum(new(first, atFirst));
            round.CountStrum(new(then, atThen));
        }

        Assert.Equal((reason, at), (round.MainFault?.Fault, round.MainFault?.StringNote ?? 0));
    }

    /// <summary>The learner may be tuning during the pause.</summary>
    [Fact]
    public void IgnoresStrumsWhileTheSongIsPaused()
    {
        var tracker = PlayToFirstChord();
        var judged = 0;
        tracker.Judge.StrumJudged.AddListener(_ => judged++);
        Host.PressKey(Key.Space);
        StrumExpectedChord(tracker, 6, sharp: -0.8);
        // The strums are judged even during the pause, which shows that they were loud enough to
        // be heard. The round itself must record neither a learner nor a fault from them.
        Assert.InRange(judged, 4, 6);
        Assert.False(tracker.CurrentPlaythrough is { HasHeardLearner: true } or { MainFault: not null });
    }

    /// <summary>The first two bars have the same chord. The strum is meant for the second one.</summary>
    [Fact]
    public void AStrumRightBeforeABarCountsOnce()
    {
        var tracker = PlayToFirstChord();
        Host.PlayUntil(Transport, 0.9f);
        StrumExpectedChord(tracker, 1);
        Host.PlayUntil(Transport, 1.9f);
        // Position 1.9 is still in the second bar, so two chords are due and one was heard. A
        // strum that counted for both bars would give (2, 2).
        Assert.Equal((1, 2), Count(tracker.CurrentChordDatapoint));
    }

    [Fact]
    public void OpeningTheStrumTabKeepsTheCurrentRound()
    {
        var tracker = PlayToFirstChord();
        // Marks the tutorial for strumming as shown, so that the tab opens on its strokes.
        CoreModelLocator.CoreModel.Swap(static model => model with
        {
            TirrookeData = model.TirrookeData with { StrummingTutorialShown = true },
        });
        StrumExpectedChord(tracker, 1);
        Assert.Equal((1, 1), Count(tracker.CurrentChordDatapoint));
        Host.Click("Strum tab");
        Host.WaitFor("Strokes");
        Host.Step(30);
        Host.Click("Song tab");
        // A position above 0.1 shows that the song is back where it was left and not at its start.
        Host.StepUntil(() => HasSong && Transport.Position > 0.1f);
        Host.Step(20);
        // The change of tabs may have created another tracker, so it is looked up again. The count
        // of the round has to have moved over to it.
        tracker = Host.Stage.Scenes.Find<KaraokeChordTracker>()!;
        Host.Click("Play");
        // The chord at which the song paused is counted once.
        Host.StepUntil(() => Count(tracker.CurrentChordDatapoint).Due > 1);
        Assert.Equal((1, 2), Count(tracker.CurrentChordDatapoint));
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(60);
        Assert.StartsWith("1 of ", Host.Find("Summary").Get<TextLabel>()!.Text);
        // Skipped chords are not counted as missed.
        Assert.Equal("A good start!", Host.Find("How it went").GetBelow<TextLabel>()?.Text);
        Host.Click("Play again");
        Host.Step(10);
        // A repeated song starts a new round. The 1 of 2 from before must not be carried along.
        Assert.Equal((0, 0), Count(tracker.CurrentChordDatapoint));
    }

    [Fact]
    public void ShowsNoResultWithoutTheMicrophone()
    {
        Open();
        Play();
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Nailed it, start to finish");
        Host.Step(60);
        Host.WaitFor("Let Tirro listen");
        // The top of the earned points has to be at or below the bottom of the summary, or the two
        // texts would overlap.
        Assert.True(
            Host.Find("Earned").Rect.WorldCorners()[1].Y <= Host.Find("Summary").Rect.WorldCorners()[0].Y,
            "The earned XP cover the result.");
        Assert.Equal("All the way through!", Host.Find("How it went").GetBelow<TextLabel>()?.Text);
        // Nothing was listened to, so no datapoint is stored, not even one with zero chords. It
        // would look like a round in which all was missed.
        Assert.Empty(CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints);
        Host.Click("Leave");
        Host.Step(60);
        Assert.Equal(["play/", "home/"], RouterSingleton.Bookmark);
    }

    /// <summary>Some headsets send silence between sounds.</summary>
    [Fact]
    public void CountsStrumsAfterTheMicrophoneIsUnmuted()
    {
        var tracker = PlayToFirstChord();
        Host.IsMicrophoneMuted = true;
        Host.PlayUntil(Transport, 4.1f);
        Assert.Equal(MicrophoneState.Muted, Host.Stage.Microphone.State);
        Host.IsMicrophoneMuted = false;
        StrumExpectedChord(tracker, 1);
        // Four bars passed in silence, yet one chord is due and not five. Chords that the muted
        // microphone could not hear don't count as missed.
        Assert.Equal((1, 1), Count(tracker.CurrentChordDatapoint));
    }

    /// <summary>The microphone was switched off in the middle of the song.</summary>
    [Theory]
    [InlineData(20, "You nailed it!")]
    [InlineData(8, "A good start!")]
    public void PraisesByTheNumberOfChordsHeard(int heard, string praise)
    {
        // All chords due were heard in both cases, a share of 100 percent. The praise differs
        // because 20 cover the whole song of ShowEnd() and 8 don't.
        ShowEnd(heard, heard);
        Assert.Equal(praise, Host.Find("How it went").GetBelow<TextLabel>()?.Text);
    }

    /// <summary>The missed chords may have been right if it was loud.</summary>
    [Theory]
    [InlineData(HearingGap.None, "A song", true)]
    [InlineData(HearingGap.Noise, "we may have missed some.", false)]
    [InlineData(HearingGap.Song, "Headphones help.", false)]
    [InlineData(HearingGap.Microphone, "We couldn't listen to the others.", true)]
    public void SaysWhyChordsMayBeMissing(HearingGap gap, string end, bool isAdvised)
    {
        // The counts stay at 8 of 20, so the gap alone decides about the end of the summary and
        // the advice. With noise or a loud song, the missing chords are no proof of mistakes, and
        // no practice is advised.
        ShowEnd(heard: 8, due: 20, gap);
        Assert.EndsWith(end, Host.Find("Summary").Get<TextLabel>()!.Text);
        Assert.Equal(isAdvised, Host.Stage.Scenes.Find("Advice") is not null);
    }

    /// <summary>The song itself may have counted as a chord. A learner who plays is heard strumming, too.</summary>
    [Theory]
    [InlineData(0, false, "No chord was heard yet.", "All the way through!", false)]
    [InlineData(2, false, "We hardly heard you.", "All the way through!", false)]
    [InlineData(2, true, "2 of 20 chords right", "A good start!", true)]
    public void SendsNobodyToPracticeWhoDidNotPlay(
        int heard, bool hasStrummed, string summary, string praise, bool isAdvised)
    {
        // Two chords of 20 are too few to prove that someone played, so they are believed when
        // strums were heard as well. Without strums the summary speaks of hearing, and there is no
        // advice.
        ShowEnd(heard, due: 20, hasStrummed: hasStrummed);
        Assert.StartsWith(summary, Host.Find("Summary").Get<TextLabel>()!.Text);
        Assert.Equal(praise, Host.Find("How it went").GetBelow<TextLabel>()?.Text);
        Assert.Equal(isAdvised, Host.Stage.Scenes.Find("Advice") is not null);
    }

    /// <summary>Strummed open strings may count as a chord now and then.</summary>
    [Theory]
    [InlineData(2, "We heard open strings.", "All the way through!")]
    [InlineData(8, "8 of 20 chords right", "A good start!")]
    public void AChordByChanceDoesNotHideWhyTheOthersFailed(int heard, string summary, string praise)
    {
        // With 2 of 20, a tenth, the open strings remain the main message. With 8 of 20 the
        // learner evidently played chords, and the count takes its place.
        ShowEnd(heard, due: 20, fault: new(StrumFault.OpenStrings));
        Assert.StartsWith(summary, Host.Find("Summary").Get<TextLabel>()!.Text);
        Assert.Equal(praise, Host.Find("How it went").GetBelow<TextLabel>()?.Text);
    }

    [Fact]
    public void PraisesAnUnratedSongByWhatWasHeard()
    {
        // Without a rating the praise rests on the chords heard alone, and the row of stars stays
        // empty.
        ShowEnd(heard: 20, due: 20, stars: 0);
        Assert.Equal("You nailed it!", Host.Find("How it went").GetBelow<TextLabel>()?.Text);
        Assert.Empty(Host.Find("Stars").Children);
    }

    /// <summary>The learner plays ten chords beside a loudspeaker. For some of them the song is too loud, and they
    /// aren't heard.</summary>
    [Theory]
    [InlineData(1, null, 9, HearingGap.None)]
    [InlineData(5, null, 5, HearingGap.Song)]
    [InlineData(5, StrumFault.Noise, 5, HearingGap.Song)]
    [InlineData(5, StrumFault.Other, 10, HearingGap.None)]
    public void AChordThatTheSongDrownsIsNotMissed(int drowned, StrumFault? heardInstead, int due, HearingGap gap)
    {
        Playthrough played = new("101", default);
        for (var i = 0; i < 10; i++)
        {
            // The check below comes before the sound of chord i is counted, so it sees the chords
            // up to i - 1. With five drowned, it holds for i from 2 to 5 and ends at 6, after
            // chord 5 was heard.
            played.Expect("C", i);
            // The page says so after two such chords, unless it has heard something else.
            Assert.Equal(i >= 2 && i <= drowned && heardInstead != StrumFault.Other, played.IsSongTooLoud);
            played.CountTime(1, isDrowned: false);
            // The drowned part is the longer one, 1.2 of 2.2 or about 55 percent, and so the chord
            // counts as drowned although the song was quiet for a while.
            played.CountTime(1.2, isDrowned: i < drowned);
            if (i >= drowned)
                played.CountChord();
            else if (heardInstead is { } fault)
                played.CountStrum(new(fault));
        }

        // A drowned chord is taken off the chords due: with five drowned, 5 of 5 are right. If
        // another chord was heard instead, the learner was audible after all, and it is 5 of 10. A
        // single drowned chord is taken off, too, but isn't reported as a gap.
        Assert.Equal((10 - drowned, due), Count(played.Datapoint));
        Assert.Equal(gap, played.Gap);
    }

    /// <summary>The learner jumps back to a hard chord, and may need a moment until the fingers are there.</summary>
    [Theory]
    [InlineData(false, true, 1)]
    [InlineData(true, false, 1)]
    [InlineData(false, false, 0)]
    public void OfSeveralTriesTheBestOneCounts(bool isFirstRight, bool isSecondRight, int heard)
    {
        Playthrough played = new("101", default);
        foreach (var isRight in new[] { isFirstRight, isSecondRight })
        {
            // Expects the same chord at the same place twice, as after a jump back. Both tries
            // share one entry, so a single chord is due at the end.
            played.Expect("C", 0);
            for (var i = 0; i < 4; i++)
                played.CountStrum(new(isRight ? StrumFault.None : StrumFault.OutOfTune));
            if (isRight)
                played.CountChord();
            played.Expect("G7", 1);
            // The learner jumps away before G7 has had its time. Withdrawn, it doesn't count as
            // due, or the total would be 2.
            played.WithdrawChord();
        }

        Assert.Equal((heard, 1), Count(played.Datapoint));
        // The strings may have been tuned in between.
        Assert.Equal(heard == 0, played.MainFault is not null);
    }

    [Theory]
    [InlineData(StrumFault.None, true)]
    [InlineData(StrumFault.Other, true)]
    [InlineData(StrumFault.Noise, false)]
    public void NoiseIsNoSignOfALearner(StrumFault fault, bool isLearner)
    {
        Playthrough played = new("101", default);
        played.Expect("C", 0);
        // No chord is counted here, so the strums alone have to reveal the learner. Ten of them
        // leave no doubt about the number, and the kind of sound decides.
        for (var i = 0; i < 10; i++)
            played.CountStrum(new(fault));
        Assert.Equal(isLearner, played.HasHeardLearner);
    }

    /// <summary>
    /// Shows the end screen by itself, without playing a song. The counts are halved between the
    /// chords C and F, so heard and due should be even: 5 would become 2 + 2 = 4. The song has 20
    /// chords, which is the measure for how much of it was heard.
    /// </summary>
    private void ShowEnd(
        int heard, int due, HearingGap gap = HearingGap.None, int stars = 3, bool hasStrummed = true,
        StrumResult? fault = null)
    {
        EndScreen end = new(static () => { }, static () => { }, static _ => { }, static () => { }, new("Buttons"));
        Show(end.Object);
        ChordHistoryDatapoint played = new()
        {
            labels = ["C", "F"], repetitions = [heard / 2, heard / 2], totalChords = [due / 2, due / 2],
            percentages = [(float)heard / due, (float)heard / due],
        };
        var song = Enumerable.Range(0, 20).Select(static i => i % 2 == 0 ? "C" : "F").ToArray();
        SongResult result = new(stars, played) { Gap = gap, HasHeardLearner = hasStrummed, MainFault = fault };
        end.Show(result, new(result, "A song", song), ["C", "F"], isNew: false);
        Host.Step();
    }

    [Fact]
    public void KeepsTheResultWhileTheWindowIsMinimised()
    {
        Open();
        Play();
        Host.SkimSong();
        Host.Step(60);
        // Minimising the window pauses the whole app while the question is open. It must still
        // take an answer after that.
        Host.Pause();
        Host.Step(10);
        Host.Resume();
        Host.Step(10);
        Host.Click("Getting there");
        Host.Step(60);
        // Losing the headphones normally concerns a playing song. Here it is over, and the result
        // has to stay on the screen.
        Host.Stage.NotifySoundOutputLost("Headphones");
        Host.Step(60);
        Host.WaitFor("Let Tirro listen");
    }

    /// <summary>
    /// Adds up the chords of all labels, as the datapoint keeps one number for each chord name.
    /// </summary>
    private static (int Heard, int Due) Count(ChordHistoryDatapoint played) =>
        (played.repetitions.Sum(), played.totalChords.Sum());

    /// <summary>
    /// Opens the song and returns as soon as a chord is expected, so that the next strum has
    /// something to be compared with. The input and the headphones are set before the page opens,
    /// and the consent is given before the song starts, so that listening covers it from the first
    /// bar.
    /// </summary>
    private KaraokeChordTracker PlayToFirstChord(string address = Address)
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        AudioRouting.IsWearingHeadphones = true;
        Open(address);
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Play();
        var tracker = Host.Stage.Scenes.Find<KaraokeChordTracker>()!;
        // A chord is expected once at least one of the notes from 60 to 79 belongs to it. Before
        // that, StrumExpectedChord() would find no notes to strum.
        Host.StepUntil(() => Enumerable.Range(60, 20).Any(tracker.IsInChord));
        return tracker;
    }

    /// <summary>
    /// Strums the current chord the given number of times, detuned by a number of semitones, and
    /// advances the song by 72 frames for each strum.
    /// </summary>
    private void StrumExpectedChord(KaraokeChordTracker tracker, int times, double sharp = 0)
    {
        for (var i = 0; i < times; i++)
        {
            // The notes are asked for again before each strum, because the song moves on in
            // between and may have reached another chord.
            int[] notes = [.. Enumerable.Range(60, 20).Where(tracker.IsInChord)];
            Host.PlayIntoMicrophone(Strum.Play(notes, new NylonStrings(i).Play, 1.2, i, new() { DetuneSemitones = sharp }).WithStruckLevel(0.05));
            Host.Step(72);
        }
    }
}
