/*
 * Plays songs in the running application while feeding sound or silence into its microphone, and
 * checks which chords are accepted, which are counted as due, and what the learner is asked or
 * told. Most tests set the headphones first, then open the page, start the song, and move on by
 * transport position, which counts bars and starts below zero. The results come from
 * Player.OnCorrectChord or from the tracker of Player.Follower. Sound has to be handed over when
 * the transport reaches 0, or it would not line up with the song.
 */
using Modules.Audio;
using Support.Measures;
using Support.Sounds;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Shell;
using Sound = Support.Sounds.Sound;

namespace Playing.Tests;

/// <summary>Listening during a song, depending on the permission and the devices.</summary>
public sealed class SongMicrophoneTests : SongPageTest
{
    /// <summary>Uses the song's recording as the learner's ukulele.</summary>
    private void PlayWithUkuleleRecording()
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        // Skips 0.25 + 2.73 = 2.98 seconds of the recording, because it is fed from position 0 and
        // not from the moment at which the song starts.
        var recording = PackagedRecording.ReadLeftChannel(
            "songs/101/PracticeFull-100.ogg", from: 0.25 + 240 / 88.0, seconds: 40);
        Play();
        Host.PlayUntil(Transport, 0);
        Host.PlayIntoMicrophone(recording);
    }

    [Fact]
    public void TicksTheChordsThatAreHeard()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        // Counts from before the start of the song, so that no accepted chord is missed.
        var correct = 0;
        Player.OnCorrectChord += () => correct++;
        PlayWithUkuleleRecording();
        Host.PlayUntil(Transport, 3.7f);
        // The microphone button remains in landscape.
        Host.Resize(892, 412);
        // The mark has to be looked for before the window returns to portrait, since this part is
        // about landscape.
        Host.Step(10);
        Assert.Contains(
            Host.Stage.Scenes.FindAll<Group>(), static mark => mark is { Object.Name: "Heard", Alpha: > 0 });
        Host.Resize(412, 892);
        Host.PlayUntil(Transport, 4.9f);
        Assert.InRange(correct, 4, 5);
        Host.Click("Microphone");
        Host.Step(40);
        Host.WaitFor("Play on");
        // The headphones are taken off while the song is halted by the click on the microphone
        // button. The tracker must then switch itself off within three steps.
        AudioRouting.IsWearingHeadphones = false;
        Host.Step(3);
        Assert.False(Player.Follower.Tracker.Enabled);
    }

    /// <summary>No two strings ring together, and some chords end before all strings were plucked.</summary>
    [Theory]
    [InlineData(null, 8, 10)]
    [InlineData("Bb", 0, 2)]
    public void RecognisesPickedChords(string? played, int least, int most)
    {
        const string picked = "122";
        const int bars = 8;
        const double barSeconds = 2.5;
        // The strings of one bar, as indices into the four notes of a chord. Six plucks share 2.5
        // seconds, so each lasts about 0.42 seconds and ends when the next begins.
        int[] order = [0, 1, 2, 3, 2, 1];
        Cloud.Web.Interceptor = null;
        global::Cairnel.SampleInput.IsSynchronous = true;
        AudioRouting.IsWearingHeadphones = true;
        Open($"karaoke/{picked}/player/");
        var correct = 0;
        Player.OnCorrectChord += () => correct++;
        Play();
        NylonStrings strings = new(seed: 23);
        var sound = Sound.Silence(bars * barSeconds);
        // Leaves out bars before position 0, for which the sound has no place, and those after the
        // eight bars that it covers.
        foreach (var bar in Player.Content!.Sections.Where(static bar => bar.Position is >= 0 and < bars))
        {
            foreach (var (i, place) in order.Index())
            {
                // Places are in bars until they are multiplied by barSeconds. The fourth pluck of
                // bar 2 is at 2 + 3/6 = 2.5, which is 6.25 seconds into the sound.
                var at = bar.Position + (double)i / order.Length;
                // The margin of 0.01 includes a chord that begins exactly with this pluck. Unless
                // one chord is played throughout, every bar needs a chord at its beginning, as
                // Last throws if there is none. "Bb" replaces the song's chords, and at most two
                // may then be accepted by mistake.
                var chord = played ?? bar.Chords.Last(chord => chord.Position < at + 0.01).Id;
                var notes = Strum.Notes(Strum.Standard, Strum.Chords.First(known => known.Name == chord).Frets);
                Pluck pluck = new() { Note = notes[place], Seconds = barSeconds / order.Length, Seed = i };
                sound.Add(strings.Play(pluck).WithStruckLevel(0.04), at * barSeconds);
            }
        }

        Host.PlayUntil(Transport, 0);
        Host.PlayIntoMicrophone(sound);
        // Stops shortly before the eight bars are over, so that the sound lasts for the whole
        // measurement.
        Host.PlayUntil(Transport, bars - 0.1f);
        Assert.InRange(correct, least, most);
    }

    /// <summary>One chord in the first bar is possible, before the loudspeaker is known. It depends on when the song is
    /// loaded. With a filter that is sure too early, there are five.</summary>
    [Fact]
    public void ASongFromALoudspeakerPlaysHardlyAnyChordsForASilentLearner()
    {
        Cloud.Web.Interceptor = null;
        global::Cairnel.SampleInput.IsSynchronous = true;
        // The application is told that headphones are worn, although the microphone below receives
        // the song as an echo. It has to find out by listening.
        AudioRouting.IsWearingHeadphones = true;
        Open("karaoke/122/player/");
        List<float> accepted = [];
        Player.OnCorrectChord += () => accepted.Add(Transport.Position);
        Host.StepUntil(() => HasSong);
        // Steps have to go through this object while the song plays. That is why the song is
        // started with TogglePause, and not with Play, which steps the host directly.
        PageMicrophone microphone = new(Host, Player, echo: 0.7f, level: 0, seconds: 20);
        microphone.Step(120);
        Player.TogglePause();
        microphone.Step(1);
        Host.StepUntil(() => !Transport.IsLoading);
        microphone.Step(60 * 14);
        // Shows that the song did advance. Otherwise a song that never started would also pass
        // with no accepted chords.
        Assert.InRange(Transport.Position, 3, 8);
        Assert.InRange(accepted.Count, 0, 1);
    }

    /// <summary>Strums the relative chord of each bar, which has all of its notes but one. The microphone doesn't hear
    /// the song.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void ASongInHeadphonesDoesNotCompleteAWrongChord(int instrument)
    {
        const double bar = 3, beat = bar / 4;
        const int countIn = 1;
        string[] song = ["Em", "G", "G", "G", "C", "G", "Em", "C"];
        // Bar by bar the relative of the chord above: G for Em, Em for G, and Am for C.
        string[] played = ["G", "Em", "Em", "Em", "Am", "Em", "G", "Am"];
        var end = (countIn + song.Length) * bar;
        NylonStrings strings = new(instrument);
        var sound = Noise.Pink(end, 0.0005);
        for (var i = 0; i < 4 * played.Length; i++)
        {
            // Four strums make a bar, so i / 4 picks its chord. Strum 5 belongs to the second bar,
            // Em, and sounds at 3 + 5 * 0.75 = 6.75 seconds, after the bar of count-in.
            var strum = Strum.Play(Notes(played[i / 4]), strings.Play, beat, i).WithStruckLevel(0.07);
            sound.Add(strum, countIn * bar + i * beat);
        }

        var recording = PackagedRecording.ReadLeftChannel("songs/118/BandFull-100.ogg", from: 0.25, end);
        // Every sample is doubled to turn the single channel into two interleaved ones. The song
        // goes to the judge separately and is not mixed into the learner's sound.
        ChordJudge judge = new(sound, 60, 76, [.. recording.SelectMany(static sample => new[] { sample, sample })]);
        foreach (var (i, chord) in song.Index())
        {
            // The bar before may have the same chord.
            var begin = (countIn + i) * bar + beat / 2;
            Assert.False(judge.FindAcceptance(Notes(chord), begin) < begin + 3 * beat, $"{chord} in bar {i + 1}");
        }

        static int[] Notes(string chord) =>
            Strum.Notes(Strum.Standard, Strum.Chords.First(known => known.Name == chord).Frets);
    }

    /// <summary>Nobody strums. All bars up to here have the chord C.</summary>
    [Fact]
    public void AJumpWithinAChordDoesNotCountItAgain()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.PlayUntil(Transport, 1.2f);
        JumpTo(1.4f);
        Host.PlayUntil(Transport, 1.9f);
        // There is a single entry as all chords so far are C, and its total is 2 for bars 0 and 1.
        // Counting bar 1 again after the jump would give 3.
        Assert.Equal([2], Player.Follower.Tracker.CurrentChordDatapoint.totalChords);
    }

    /// <summary>Nobody can play a chord that the song leaves at once, or that is nearly over after the jump.</summary>
    [Theory]
    [InlineData(0.3f, 2.85f, "G7")]
    [InlineData(0.3f, 2.2f, "C", "G7")]
    [InlineData(1.8f, 1.3f, "C", "C", "C", "G7")]
    public void AChordThatAJumpCutsShortIsNotMissed(float from, float to, params string[] due)
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.PlayUntil(Transport, from);
        JumpTo(to);
        Host.PlayUntil(Transport, 3.2f);
        var chords = Player.Follower.Tracker.CurrentChordDatapoint;
        // The expected names become counts, so "C", "C", "C", "G7" means three times C and once
        // G7. A jump from 1.8 back to 1.3 thus adds bar 1 once, not twice. Jumping to 2.85 leaves
        // too little of the C there, while 2.2 leaves enough. A label with a total of 0 would fail
        // too, as it is an additional entry.
        Assert.Equal(
            due.CountBy(static chord => chord).ToDictionary(),
            chords.labels.Zip(chords.totalChords).ToDictionary(static pair => pair.First, static pair => pair.Second));
    }

    /// <summary>The second bar is due twice, and the third one not yet.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARepeatedChordIsExpectedAgainAndCountsOnceAlsoAfterAVisitToTheTuner(bool opensTuner)
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.PlayUntil(Transport, 2.2f);
        // The same button pauses a song that is playing, so the jump happens at rest and the later
        // call of Play starts the song again.
        Host.Click("Play");
        JumpTo(1.3f);
        if (opensTuner)
        {
            Host.Click(Host.Find("Place of tuner").Rect.WorldMiddle);
            Host.Step(60);
            RouterSingleton.GoBack();
            Host.Step(30);
            Host.StepUntil(() => HasSong);
        }

        Play();
        Host.PlayUntil(Transport, 1.9f);
        // Fetched only now, because Player looks up the page anew, and the visit to the tuner may
        // have replaced it.
        var tracker = Player.Follower.Tracker;
        Assert.Equal([2], tracker.CurrentChordDatapoint.totalChords);
        // A total alone could come from a tracker that has stopped expecting anything. Some note
        // from 60 to 79 has to belong to the chord that is due.
        Assert.Contains(Enumerable.Range(60, 20), tracker.IsInChord);
    }

    /// <summary>
    /// Makes one change of position from its three calls, in this order. It works whether the song
    /// is playing or paused.
    /// </summary>
    private void JumpTo(float position)
    {
        Player.SongTransport.BeginPositionChange();
        Player.SongTransport.UpdatePositionChange(position);
        Player.SongTransport.EndPositionChange();
    }

    [Fact]
    public void OffersAChordMinuteForTheWeakestChord()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        PlayWithUkuleleRecording();
        Host.PlayUntil(Transport, 2.9f);
        // An empty recording means silence from here on. The first chords were heard, but each G7
        // is missed, which makes it the weakest chord.
        Host.PlayIntoMicrophone([]);
        // G7 comes twice until then.
        Host.PlayUntil(Transport, 6.1f);
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(90);
        Host.Click("Advice");
        Host.Step(60);
        // The address is unescaped, so that the test doesn't depend on whether the comma is
        // encoded.
        Assert.Equal("practice/chordminute/?chords=C,G7", Uri.UnescapeDataString(RouterSingleton.CurrentUrl));
        RouterSingleton.GoBack();
        Host.Step(60);
        // Going back from the exercise has to load the same song again, rather than lead to the
        // results.
        Host.StepUntil(() => HasSong);
        Assert.Equal("101", Player.Content?.SongId);
    }

    [Fact]
    public void PausesDuringTheQuestionAboutHeadphones()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 0.5f);
        Host.Click("Microphone");
        Host.Step(60);
        // Kept to show that the song resumes by itself where it was halted, and neither restarts
        // nor runs on behind the question.
        var place = Transport.Position;
        Assert.False(Transport.Transporting);
        Host.Click("Not now");
        Host.Step(20);
        Assert.True(Transport.Transporting);
        Assert.InRange(Transport.Position, place, place + 0.2f);
    }

    /// <summary>The recording in the tempo of the last time may still be loading when the learner answers. They may
    /// also minimise the window first, to look for their headphones in the system's settings.</summary>
    [Theory]
    [InlineData(100, false, false)]
    [InlineData(100, true, false)]
    [InlineData(100, false, true)]
    [InlineData(70, false, false)]
    public void APlaylistBeginsAfterTheQuestionAboutTheMicrophone(int tempo, bool isFirstSong, bool isMinimised)
    {
        const string address = Address + "?index=0&mode=play_all&playlist=mine";
        // Goes around the Open of SongPageTest, which would give the consent for the microphone.
        Open("home/", model => model with
        {
            TirrookeData = model.TirrookeData with { TutorialShown = !isFirstSong },
        });
        TaskCompletionSource loaded = new();
        // The former function is kept, since the replacement hands every address on to it. Only
        // files for tempo 70 wait for the task first, so the rows with tempo 100 load without
        // delay.
        var open = Host.Stage.OpenWebMedia!;
        Host.Stage.OpenWebMedia = async url =>
        {
            if (url.EndsWith("-70.ogg", StringComparison.Ordinal))
                await loaded.Task;
            return await open(url);
        };
        // The checkpoint has to be in place before the page opens, as it holds the tempo and the
        // wish to start playing.
        SuspendedActivity.Suspend(address, new SongCheckpoint(0, tempo) { StartsPlaying = true });
        RouterSingleton.PushUrl(address);
        Host.WaitFor("Not now");
        Host.Step(60);
        if (isMinimised)
        {
            Host.Pause();
            Host.Resume();
        }

        Host.Click("Not now");
        Host.Step(60);
        // Released after the answer, so that at tempo 70 the song can't be ready any earlier. A
        // start that is tied to the answer alone would come too soon.
        loaded.SetResult();
        if (isFirstSong)
        {
            Host.Click("Next");
            Host.Step(60);
            Host.Click("Let's play");
        }

        // Nothing has clicked Play, so the song must have started on its own.
        Host.StepUntil(() => Transport.Transporting);
    }

    /// <summary>Headphones wouldn't help without a microphone, so the page doesn't recommend them.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ReportsAMissingMicrophone(bool hasHeadphones)
    {
        AudioRouting.IsWearingHeadphones = hasHeadphones;
        Open();
        Host.StepUntil(() => HasSong);
        // Unplugged after loading, so the page has to notice a loss and not just a microphone that
        // was absent from the beginning.
        Host.UnplugMicrophone();
        Host.Step(20);
        Host.Click("Microphone");
        Host.Step(40);
        Assert.True(Asks("Message"));
        Host.Click("Play on");
        Host.Step(20);
        Play();
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(60);
        Assert.True(Asks("Unheard"));

        // Waits for the element, then searches all labels below it. The same advice is expected in
        // the message during the song and in the results.
        bool Asks(string place) => Host.WaitFor(place).GetAllBelow<TextLabel>()
            .Any(static label => label.Text.Contains("Plug in a microphone"));
    }

    /// <summary>A muted microphone is only recognised after the first chords, which mustn't count as wrong
    /// either.</summary>
    [Fact]
    public void ReportsAMutedMicrophone()
    {
        AudioRouting.IsWearingHeadphones = Host.IsMicrophoneMuted = true;
        Open();
        Play();
        Host.PlayUntil(Transport, 3.9f);
        Host.SkimSong();
        Host.Step(60);
        Host.Click("Getting there");
        Host.Step(60);
        Assert.Contains(
            Host.WaitFor("Unheard").GetAllBelow<TextLabel>(),
            static label => label.Text.Contains(MicrophoneProblem.GetMutedAdvice("the microphone")));
        // Nothing may be stored either, or the silence would lower the learner's record for these
        // chords.
        Assert.Empty(CoreModelLocator.CoreModel.Value.ChordHistory.HistoryDatapoints);
    }

    /// <summary>If the learner only stops playing, the chords count as missed. The last chord still rings when the
    /// microphone is lost, and is due once more after that.</summary>
    [Theory]
    [InlineData("muted", 4, 5, HearingGap.Microphone)]
    [InlineData("unplugged", 4, 5, HearingGap.Microphone)]
    [InlineData("silent", 8, 9, HearingGap.None)]
    public void CountsNoChordsWhileTheMicrophoneHearsNothing(string state, int least, int most, HearingGap gap)
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        PlayWithUkuleleRecording();
        Host.PlayUntil(Transport, 3.9f);
        if (state == "unplugged")
            Host.UnplugMicrophone();
        // Ends the recording in all three cases, so that they differ only in the state of the
        // microphone. The learner's chords up to 3.9 remain, 4 or 5 of them.
        Host.PlayIntoMicrophone([]);
        Host.IsMicrophoneMuted = state == "muted";
        Host.PlayUntil(Transport, 7.5f);
        var played = Player.Follower.Tracker.CurrentChordDatapoint;
        Assert.InRange(played.repetitions.Sum(), 4, 5);
        // With a working microphone the silent bars up to 7.5 go on counting as due, which gives 8
        // or 9. Without one the total stays where the sound was lost.
        Assert.InRange(played.totalChords.Sum(), least, most);
        Assert.Equal(gap, Player.Follower.Tracker.CurrentPlaythrough?.Gap);
    }

    [Fact]
    public void AJumpBackExpectsTheShownChord()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        Host.PlayUntil(Transport, 6.5f);
        var tracker = Player.Follower.Tracker;
        var before = tracker.CurrentChordDatapoint.totalChords.Sum();
        Host.Click("back-10");
        Host.Step(20);
        var position = Transport.Position;
        Assert.InRange(position, 2.5f, 3.5f);
        // The chord on display is the last one that begins at or before the new position, in
        // whichever bar.
        var shown = Player.Content!.Sections.SelectMany(static bar => bar.Chords)
            .Last(chord => chord.Position <= position);
        // The interrupted chord will be repeated, and this one is nearly over. Neither is counted as missed.
        Assert.Equal(
            (shown.Id, before - 1), (Player.Follower.LastChord, tracker.CurrentChordDatapoint.totalChords.Sum()));
    }

    [Fact]
    public void UnpluggingHeadphonesPausesTheSong()
    {
        // Changes the output device of the host instead of setting IsWearingHeadphones, so that
        // the detection of devices is tested too.
        Host.ChangeOutput("Headphones");
        Open();
        Play();
        Assert.True(Player.Follower.Microphone.IsHearing);
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(3);
        Assert.False(Transport.Transporting);
        // The microphone is not expected to stop together with the song, but at the latest after
        // these further steps.
        Host.Step(150);
        Assert.False(Player.Follower.Microphone.IsHearing);
        Host.Click("Play");
        Host.Step(20);
        Assert.True(Transport.Transporting);
    }

    /// <summary>The page is left in the frame in which the song is loaded.</summary>
    [Fact]
    public void DoesNotAskForTheMicrophoneAfterThePageWasLeft()
    {
        Open();
        Host.StepUntil(() => HasSong);
        RouterSingleton.GoBack();
        Host.Step(60);
        // Open has given the consent. Without taking it back no question would be due, and the
        // test would pass for the wrong reason.
        Host.Stage.MicrophoneConsent.IsGiven = MicPermission.DidRequestMicrophonePermission = false;
        // Added before the second visit, so that it leaves the page in the very event that reports
        // the song as ready.
        Host.Stage.Scenes.Find<MediaPlayer>()!.EventRaised.AddListener(static what =>
        {
            if (what == MediaEvent.ReadyToPlay)
                RouterSingleton.GoBack();
        });
        RouterSingleton.PushUrl(Address);
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }
}
