/*
 * Drives the tuner page as a learner would: tests open it with a tuning or an address, play
 * generated tones into the microphone or click controls, step the host, and then read the hint,
 * the needle, the pegs and the model. Pitches are MIDI note numbers, so 67 is a G and a difference
 * of 0.01 is one cent. Strings are counted from 0 in the model, but from 1 in the names of the
 * pegs. The number of steps between an action and its check matters, because the page goes on to
 * the next string by itself.
 */
using Orvo.Music.Instrument;
using Orvo.Remoting.Analytics;
using Support.Sounds;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Tuner;

namespace Audio.Tests;

/// <summary>The tuner page in the running application, with a synthetic ukulele at its microphone.</summary>
public sealed class TunePageTests : TunePageTest
{
    private string Advice => Host.Find("Hint").Get<TextLabel>()!.Text;

    /// <summary>The deflection of the needle in marks. Values below 0 are too low.</summary>
    private float Needle => Host.Find("Turning").Rect.Rotation / -6.6f;

    private bool IsNeedleGreen =>
        Host.Find("Hand").Get<RoundedImage>()!.Colour == ColorStyler.GetColor("tuner-in-tune");

    /// <summary>
    /// Null if the message or one of its parts is absent, so the same property shows both which
    /// problem is reported and that it is over.
    /// </summary>
    private string? MicrophoneMessage => Host.Stage.Scenes.Find("No microphone")?.Find("Words")?.Get<TextLabel>()?.Text;

    [Theory]
    [InlineData(TuningType.Standard, "G", 67, 60, 64, 69)]
    [InlineData(TuningType.LowG, "G", 55, 60, 64, 69)]
    [InlineData(TuningType.D, "A", 69, 62, 66, 71)]
    [InlineData(TuningType.Baritone, "D", 50, 55, 59, 64)]
    public void TunesOneStringAfterTheOther(TuningType tuning, string first, params int[] pitches)
    {
        Open(tuning);
        // Starts 70 cents flat, at 66.3 for a G of 67, to see the advice and the sign for a low
        // pitch before any string is tuned.
        Pluck(pitches[0] - 0.7, 1);
        Assert.Equal($"Tighten the {first} string a little", Advice);
        Assert.True(Tuner.TooLowText.IsActive);
        for (var i = 0; i < pitches.Length; i++)
        {
            Assert.Equal(i, Data.ActiveString);
            Assert.True(Tuner.Pegs[i].IsSelected);
            // 20 cents flat, such as 66.8 for the G, has to move the needle by 1.5 to 4 marks
            // below 0. That is close, but must not count as in tune.
            Pluck(pitches[i] - 0.2, 1);
            Assert.InRange(Needle, -4, -1.5);
            Assert.False(IsNeedleGreen);
            Assert.False(Tuner.Pegs[i].IsTuned);
            // One cent sharp is within the tolerance. The 90 steps are enough for the peg to be
            // marked as tuned, but end before the page leaves the string, so the advice still
            // belongs to it.
            Pluck(pitches[i] + 0.01, 1.5);
            Assert.InRange(Needle, -1, 1);
            Assert.True(Tuner.Pegs[i].IsTuned);
            Assert.EndsWith("string is in tune", Advice);
            // The page continues by itself while the needle fades.
            Host.Step(150);
            Assert.True(IsNeedleGreen);
        }

        Assert.Equal([0, 1, 2, 3], Data.TunedStrings);
        Assert.Equal("All strings are in tune. Enjoy playing!", Advice);
        // A change to out of tune would add an empty text, which isn't counted here. That leaves
        // one change to in tune for each of the four strings.
        Assert.Equal(4, Events.Count(static e => e == "in tune"));
        Assert.Single(Events, "instrument");
    }

    [Fact]
    public void OffersSongsOnceAllStringsAreInTune()
    {
        Open();
        foreach (var pitch in new[] { 67, 60, 64, 69 })
        {
            // Checked before each pluck, so the songs fail the test if they come up after one, two
            // or three strings.
            Assert.Null(Host.Stage.Scenes.Find("Songs to play"));
            // The 270 steps have to cover both the tuning of this string and the move to the next
            // one, whose pitch follows at once.
            Pluck(pitch, 4.5);
        }

        Host.Click("Rock");
        Host.Step(60);
        Assert.Equal("play/?tag=rock&m=minimized", RouterSingleton.CurrentUrl);
        Assert.Null(Host.Stage.Scenes.Find("Songs to play"));
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    [Fact]
    public void OffersABeginnerTheLessonsBesideTheSongs()
    {
        Open();
        // Set before the first pluck, so that the property is there when the fourth string brings
        // up the offer.
        UserProps.SetUserProperty("user_skill_level", "I'm new to ukulele");
        foreach (var pitch in new[] { 67, 60, 64, 69 })
            Pluck(pitch, 4.5);
        Host.WaitFor("Go to your lessons");
        Host.Step(30);
        Assert.NotNull(Host.Stage.Scenes.Find("Rock"));
        Host.Click("Go to your lessons");
        Host.Step(60);
        Assert.StartsWith("learn/", RouterSingleton.CurrentUrl);
    }

    [Theory]
    [InlineData("tune/?navigate_back=True&lesson_number=3", "Go on", "Songs to play")]
    [InlineData("tune/?hide_navigation=True", "Songs to play", "Go on")]
    public void OffersToContinueWhereTheLearnerCameFrom(string address, string shown, string notShown)
    {
        Open(address: address);
        foreach (var pitch in new[] { 67, 60, 64, 69 })
            Pluck(pitch, 4.5);
        Host.WaitFor(shown);
        // Waits until it has slid in.
        Host.Step(30);
        Assert.DoesNotContain(Host.Stage.Scenes.FindAll<Button>(), button => button.Object.Name == notShown);
        Assert.Null(Host.Stage.Scenes.Find("Skip"));
        // The first address expects "Go on", which leads home. The second expects the songs, where
        // "Find a song" leads to a search without words, "play/?q=".
        Host.Click(shown == "Go on" ? shown : "Find a song");
        Host.Step(60);
        Assert.Equal(shown == "Go on" ? "home/" : "play/?q=", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void TheRingFillsWhileAStringIsInTune()
    {
        Open();
        var ring = Host.Stage.Scenes.Find<TuneInTuneHelper>()!.Ring;
        Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = 67, Seconds = 2 }));
        // Pluck would step through the whole tone and miss the ring. After 27 steps, 0.45 s, it is
        // partly filled. After 57 steps, 0.95 s, the string counts as tuned and the ring is empty
        // again.
        Host.Step(27);
        Assert.InRange(ring.Amount, 0.3f, 0.9f);
        Host.Step(30);
        Assert.True(Tuner.Pegs[0].IsTuned);
        Assert.Equal(0, ring.Amount);
    }

    /// <summary>A nylon string sinks by some cents while it rings, which must not change the result.</summary>
    [Fact]
    public void TheResultForAStringStaysUntilItIsPluckedAgain()
    {
        Open();
        var tone = AdditiveString.Play(new Pluck { Note = 67.02, Seconds = 5 });
        var fallingTone = new float[tone.Length - Sound.Rate];
        var position = 0.0;
        for (var i = 0; i < fallingTone.Length; i++)
        {
            fallingTone[i] = tone[(int)position];
            // Reads the tone ever more slowly to lower its pitch: nothing changes for 0.5 s, then
            // it sinks evenly by 9 cents within a second and stays there. At 1 s it is 4.5 cents
            // lower, and from 1.5 s on it is 66.93 instead of 67.02. The step is at most 1, so the
            // position can't pass the end of the tone.
            position += Math.Pow(2, -0.09 / 12 * Math.Clamp((double)i / Sound.Rate - 0.5, 0, 1));
        }

        Host.PlayIntoMicrophone(fallingTone.WithStruckLevel(0.05));
        Host.StepUntil(() => Tuner.Pegs[0].IsTuned);
        // Checks each of the 80 frames, as advice that changes for a single frame would be seen as
        // flicker.
        for (var i = 0; i < 80; i++)
        {
            Host.Step();
            Assert.Equal("The G string is in tune", Advice);
            Assert.True(IsNeedleGreen);
        }

        // A new pluck replaces the kept result, even though the string already counts as tuned.
        Pluck(66.8, 0.7);
        Assert.Equal("Tighten the G string a little", Advice);
        Assert.False(IsNeedleGreen);
    }

    [Fact]
    public void SelectsThePluckedStringOnceAllAreInTune()
    {
        Open();
        foreach (var pitch in new[] { 67, 60, 64, 69 })
            Pluck(pitch, 4.5);
        // Closes the songs that came up after the fourth string, before more is plucked.
        Host.PressKey(Key.Escape);
        Host.Step(60);
        Pluck(64, 1.5);
        Assert.Equal((2, "The E string is in tune"), (Data.ActiveString, Advice));
        // 59.7 is closest to the C at 60, so string 1 is selected although the E was the last one.
        // It is 30 cents flat, which must also keep the message that all are in tune from
        // returning in the next 200 steps.
        Pluck(59.7, 1);
        Assert.Equal((1, "Tighten the C string a little"), (Data.ActiveString, Advice));
        Host.Step(200);
        Assert.NotEqual("All strings are in tune. Enjoy playing!", Advice);
    }

    [Fact]
    public void AStringChosenByTheLearnerStaysSelected()
    {
        Open();
        Pluck(67, 1.5);
        Assert.Equal([0], Data.TunedStrings);
        // Peg 4 is string 3. By itself the page would go on to string 1, so the 180 steps below
        // show that the pending move doesn't override the choice.
        Host.Click("Peg 4");
        Host.Step(2);
        Assert.Equal("Pluck the yellow string and turn the blue peg", Advice);
        Host.Step(180);
        Assert.Equal(3, Data.ActiveString);
    }

    [Fact]
    public void ChromaticModeShowsTheNoteThatIsPlayed()
    {
        Open();
        Host.Click("Chromatic");
        // 64.1 is closest to the E at 64, which is string 2. The D at 62 below belongs to no
        // string of this tuning and gives -1. Neither marks a string as tuned in this mode.
        Pluck(64.1, 1);
        Assert.Equal(2, Data.ActiveString);
        // A note of no string.
        Pluck(62, 1.5);
        Assert.Equal(-1, Data.ActiveString);
        Assert.Empty(Data.TunedStrings);
        // Choosing a peg also leaves the chromatic mode, as it asks for one certain string.
        Host.Click("Peg 2");
        Host.Step(2);
        Assert.Equal((TunerMode.Automatic, 1), (Data.Mode, Data.ActiveString));
    }

    [Fact]
    public void ByEarModePlaysTheFirstStringIfNoneIsSelected()
    {
        Open();
        Host.Click("Chromatic");
        // A D matches no string, so none is selected when the mode changes and the page has to
        // pick one itself.
        Pluck(62, 1.2);
        Assert.Equal(-1, Data.ActiveString);
        Host.Click("By ear");
        // Emptied after the click, so only what sounds in the next 30 steps is judged.
        Host.PlayedSamples = [];
        Host.Step(30);
        Assert.Equal(0, Data.ActiveString);
        Assert.Contains(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.01f);
        // The new string's name replaces the praise for the last one.
        Host.WaitFor("Letter");
    }

    /// <summary>Checks the reference tones with the tuner itself.</summary>
    [Theory]
    [InlineData(TuningType.Standard)]
    [InlineData(TuningType.LowG)]
    [InlineData(TuningType.D)]
    [InlineData(TuningType.Baritone)]
    public void ByEarModePlaysEachStringAtItsPitch(TuningType tuning)
    {
        Open(tuning);
        Host.Click("By ear");
        List<float[]> recordings = [];
        for (var i = 1; i <= 4; i++)
        {
            Host.Click($"Peg {i}");
            Host.PlayedSamples = [];
            Host.Step(110);
            // Keeps the samples at even places, one channel of interleaved stereo. With both
            // channels in a row, the microphone would hear the tone at a wrong pitch.
            recordings.Add([.. Host.PlayedSamples.Where(static (_, place) => place % 2 == 0)]);
        }

        Host.Click("Auto");
        for (var i = 0; i < recordings.Count; i++)
        {
            // Before each recording, just the strings before it are tuned. This tells which tone
            // failed, where the final list would only show that one is missing.
            Assert.Equal(i, Data.TunedStrings.Count);
            Host.Click($"Peg {i + 1}");
            Host.PlayIntoMicrophone(recordings[i]);
            // The recordings last 110 steps, so each one has ended before the next peg is chosen.
            Host.Step(200);
        }

        Assert.Equal([0, 1, 2, 3], Data.TunedStrings);
    }

    [Fact]
    public void ReportsMicrophoneProblemsAndRecovers()
    {
        Open();
        // Goes through the problems without reopening the page: no microphone, one taken by
        // another program, a muted one and, at the end, withdrawn consent. Each gets its own wait:
        // 2 steps for the missing one, 70 for the taken one and 600, 10 s, for the muted one.
        Host.UnplugMicrophone();
        Host.Step(2);
        Assert.StartsWith("No microphone found.", MicrophoneMessage);
        // Without a microphone there is no hint to pluck.
        Assert.Null(Host.Stage.Scenes.Find("Hint"));
        (Host.HasMicrophone, Host.IsMicrophoneTaken) = (true, true);
        Host.Step(70);
        Assert.StartsWith("The microphone is silent.", MicrophoneMessage);
        (Host.IsMicrophoneTaken, Host.IsMicrophoneMuted) = (false, true);
        Host.Step(600);
        Assert.StartsWith("Your microphone gives no sound at all.", MicrophoneMessage);
        Host.IsMicrophoneMuted = false;
        Host.Step(2);
        Assert.Null(MicrophoneMessage);
        Pluck(67, 1.5);
        Assert.Equal([0], Data.TunedStrings);
        Host.Stage.MicrophoneConsent.IsGiven = false;
        Host.Step(2);
        Host.Click("Allow the microphone");
        Host.Step(30);
        Assert.Null(MicrophoneMessage);
        Pluck(67, 1.5);
        Assert.True(Tuner.Pegs[0].IsTuned);
        // Consent was withdrawn and given again, and an event tracked now has to report the latest
        // state.
        Analytics.Track("tuned");
        Assert.Equal("true", Wait(Cloud.Recorder.ReadAsync(1))[0].Properties["mic_allowed"].AsText);
    }

    /// <summary>The default microphone may be an empty socket, which gives a faint noise.</summary>
    [Theory]
    [InlineData("Auto", "Pluck the yellow string and turn the blue peg")]
    [InlineData("Chromatic", "Play any string: its note shows up here")]
    public void AsksAboutTheMicrophoneWhileNoStringIsHeard(string mode, string instruction)
    {
        const string question = "Not heard? Pluck nearer, or check your microphone";
        Open();
        Host.Click(mode);
        // No question after 19 s, but one after 21 s: the limit lies between them, in both modes.
        Host.Step(19 * 60);
        Assert.Equal(instruction, Advice);
        Host.Step(2 * 60);
        Assert.Equal(question, Advice);
        Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = 67, Seconds = 1 }).WithStruckLevel(0.05));
        // Stops at the first frame with a signal, since the question must go as soon as a string
        // is heard. The wait then starts anew, and 24 s later the question is back.
        Host.StepUntil(() => Tuner.TunerLogic.HasSignal);
        Assert.NotEqual(question, Advice);
        Host.Step(24 * 60);
        Assert.Equal(question, Advice);
        Host.UnplugMicrophone();
        // The 25 s without a microphone must not count as waiting. Otherwise the question would
        // show up soon after it is plugged in again, instead of the instruction.
        Host.Step(25 * 60);
        Host.HasMicrophone = true;
        Host.Step(2 * 60);
        Assert.Equal(instruction, Advice);
    }

    [Fact]
    public void NamesTheOtherStringIfItWasPlucked()
    {
        Open();
        // The G at 67 is expected, but 64.1 is close to the E. It may be the wrong string or a
        // slack G, so the advice names both cases.
        Pluck(64.1, 1);
        Assert.Equal("That's E. If it's the yellow string, tighten it", Advice);
        // 65.5 is 1.5 semitones from both the E and the G, so the selected G decides. The advice
        // lacks "a little", which a G at 66.3 does get.
        Pluck(65.5, 1);
        Assert.Equal("Tighten the G string", Advice);
    }

    /// <summary>
    /// In the first case, 55.2 is near the G of Low G at 55, an octave below the expected 67. 50.3
    /// is near the lowest string of a baritone at 50. Such pitches bring up the question about the
    /// tuning. 62.8 and 52.5 are not close enough to a string of another tuning, so the advice is
    /// to tighten.
    /// </summary>
    [Theory]
    [InlineData(TuningType.Standard, 55.2, "Is the G string your thickest? Choose Low G above")]
    [InlineData(TuningType.LowG, 67, "Is the G string a thin one? Choose Standard above")]
    [InlineData(TuningType.Standard, 50.3, "Is it a large ukulele? Choose Baritone above")]
    [InlineData(TuningType.LowG, 50, "Is it a large ukulele? Choose Baritone above")]
    [InlineData(TuningType.D, 50, "Is it a large ukulele? Choose Baritone above")]
    [InlineData(TuningType.Baritone, 67, "Is it a small ukulele? Choose Standard above")]
    [InlineData(TuningType.Standard, 62.8, "Is this the yellow string? Then tighten it")]
    [InlineData(TuningType.Standard, 52.5, "Is this the yellow string? Then tighten it")]
    public void SuggestsAnotherTuningInsteadOfOvertighteningAString(TuningType tuning, double note, string advice)
    {
        Open(tuning);
        Pluck(note, 1);
        Assert.Equal(advice, Advice);
    }

    /// <summary>New strings are slack: the C string may sound as that of a baritone, but the tuned G string
    /// doesn't.</summary>
    [Theory]
    [InlineData(0, 67, 1, 55.1, "Is this the yellow string? Then tighten it")]
    [InlineData(1, 60, 0, 55.1, "Is the G string your thickest? Choose Low G above")]
    public void SuggestsOnlyTuningsThatTheTunedStringsHave(
        int tunedString, int tunedNote, int nextString, double nextNote, string advice)
    {
        Open();
        Host.Click(Tuner.Pegs[tunedString].Object.Rect.WorldMiddle);
        Pluck(tunedNote, 4.5);
        Assert.Equal([tunedString], Data.TunedStrings);
        // The page goes on to the first string that isn't tuned yet: from string 0 to 1, but from
        // string 1 back to 0.
        Assert.Equal(nextString, Data.ActiveString);
        // 55.1 fits string 1 of a baritone and string 0 of Low G, both at 55. With the G tuned to
        // 67, a baritone is ruled out, as its string 0 is at 50. With the C tuned to 60, Low G
        // remains possible, as it has the same C.
        Pluck(nextNote, 1);
        Assert.Equal(advice, Advice);
    }

    /// <summary>Together, strings in tune sound like one that is an octave lower. Who tightens one of them breaks
    /// it.</summary>
    [Theory]
    [InlineData(TuningType.Standard, null, 67, 60)]
    [InlineData(TuningType.Standard, null, 67, 60, 64, 69)]
    [InlineData(TuningType.D, null, 69, 62)]
    [InlineData(TuningType.Baritone, null, 55, 59)]
    [InlineData(TuningType.LowG, 25, 55, 60, 64, 69)]
    [InlineData(TuningType.LowG, 27, 55, 60, 64, 69)]
    public void StringsThatAreStruckTogetherAreNotTakenForALooseOne(TuningType tuning, int? instrument, params int[] notes)
    {
        Open(tuning);
        // In these tunings, string 1 is the one to be tuned while the strings are struck. In the
        // others it is string 0, which is selected from the start.
        if (tuning is TuningType.Baritone or TuningType.LowG)
            Host.Click(Tuner.Pegs[1].Object.Rect.WorldMiddle);
        Host.Step(30);
        var before = Advice;
        var sound = Noise.Pink(3, 0.0005);
        // Mixes the notes into one sound, because they have to ring at the same time. Pluck would
        // play them one after the other.
        foreach (var note in notes)
            sound.Add(new NylonStrings(instrument ?? note).Play(new Pluck { Note = note }).WithStruckLevel(0.05), 0.2);
        Host.PlayIntoMicrophone(sound);
        for (var i = 0; i < 180; i++)
        {
            Host.Step();
            // Without its first letter, the word matches both "Tighten" and "tighten". "Choose" is
            // part of each suggestion of another tuning.
            Assert.DoesNotContain("ighten", Advice);
            Assert.DoesNotContain("Choose", Advice);
        }

        Assert.Equal(before, Advice);
    }

    [Theory]
    [InlineData(TuningType.LowG, 130, 2)]
    [InlineData(TuningType.Baritone, 115, 3)]
    public void AVoiceBringsUpNoAdvice(TuningType tuning, double pitch, int seed)
    {
        Open(tuning);
        var before = Advice;
        Host.PlayIntoMicrophone(Speech.Talk(10, 0.02, pitch, seed));
        // The talk lasts 600 frames, and each is compared, so that advice for a single syllable
        // fails the test, too.
        for (var i = 0; i < 600; i++)
        {
            Host.Step();
            Assert.Equal(before, Advice);
        }
    }

    [Fact]
    public void ARingingStringDoesNotAffectTheAdviceForTheNextOne()
    {
        Open();
        Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = 67, Seconds = 6 }).WithStruckLevel(0.05));
        // The G still rings for seconds when the page goes on to the C. At 67 it is 7 semitones
        // above the expected 60, so if it were judged, the learner would be told to loosen a
        // string that wasn't plucked.
        Host.StepUntil(() => Data.ActiveString == 1);
        for (var i = 0; i < 60; i++)
        {
            Assert.Equal("Pluck the yellow string and turn the blue peg", Advice);
            Assert.False(Tuner.TooHighText.IsActive);
            Host.Step();
        }

        // The tuned string is plucked again instead of the next one, without a pause.
        Pluck(67, 0.5);
        // A new attack counts, unlike the ringing before, although the pitch is the same.
        Assert.Equal("That's G. If it's the yellow string, loosen it", Advice);
        Assert.True(Tuner.TooHighText.IsActive);
    }

    [Theory]
    [InlineData("Peg 1", "The G string is in tune")]
    [InlineData("Chromatic", "Play any string: its note shows up here")]
    public void ARingingStringIsShownAgainOnceItIsSelected(string button, string advice)
    {
        Open();
        Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = 67, Seconds = 6 }).WithStruckLevel(0.05));
        Host.StepUntil(() => Data.ActiveString == 1);
        // The page ignores the ringing G while it waits for the C. Selecting the G, or a mode for
        // any note, has to show it within 10 steps and without a new pluck.
        Host.Click(button);
        Host.Step(10);
        Assert.Equal(("G", advice), (Host.Find("Letter").Get<TextLabel>()!.Text, Advice));
    }

    [Fact]
    public void AStringThatWentOutOfTuneMustBeTunedAgain()
    {
        Open();
        foreach (var pitch in new[] { 67, 60, 64, 69 })
        {
            // The strings are tuned in order, so the count of tuned ones is also the index of the
            // next. Without this wait, a pluck of 2 s could reach the page while it still shows
            // the last string.
            Host.StepUntil(() => Tuner.TunerLogic.TargetString == Data.TunedStrings.Count);
            Pluck(pitch, 2);
        }

        Host.Step(3 * 60);
        // 40 cents flat takes string 2 from the tuned ones, while the others stay.
        Pluck(63.6, 2);
        Assert.Equal("Tighten the E string a little", Advice);
        Assert.Equal([0, 1, 3], Data.TunedStrings.Order());
        Host.Step(60);
        Pluck(64, 2);
        Assert.Equal("The E string is in tune", Advice);
        // Sorted, because the place of a string that was tuned again doesn't matter here.
        Assert.Equal([0, 1, 2, 3], Data.TunedStrings.Order());
        // All four are in tune for the second time, but the event for the instrument is raised
        // only once.
        Assert.Single(Events, "instrument");
    }

    /// <summary>Between two strings, a frame can have any pitch.</summary>
    [Fact]
    public void PluckingTheNextStringEarlyKeepsTheResultOfTheLastOne()
    {
        Open();
        // The first tone lasts from 1.5 s to 1.72 s in steps of 20 ms. A frame takes about 16.7
        // ms, so the change to the second note falls at a different place within a frame each
        // time.
        for (var step = 0; step < 12; step++)
        {
            Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = 67, Seconds = 1.5 + 0.02 * step }).WithStruckLevel(0.05)
                .FollowedBy(AdditiveString.Play(new Pluck { Note = 60, Seconds = 0.5 }).WithStruckLevel(0.05)));
            Host.StepUntil(() => Tuner.Pegs[0].IsTuned);
            Host.Step(60);
            for (var i = 0; i < 60; i++)
            {
                Host.Step();
                Assert.Equal((0, "The G string is in tune"), (Data.ActiveString, Advice));
                Assert.DoesNotContain(Host.Stage.Scenes.FindAll<TunerHint>(), static hint => hint.IsActive);
            }

            // Leaves string 0 and returns to it, so that the next round starts with the G again
            // and after both tones have ended.
            Host.Click("Peg 2");
            Host.Step(120);
            Host.Click("Peg 1");
            Host.Step(120);
        }
    }

    [Fact]
    public void UsesTheWholeWidthWithoutTheNavigationRail()
    {
        Host.Resize(892, 412);
        Open();
        // The plain address keeps the rail beside the page. The one with navigate_back removes it,
        // and the page has to grow without being opened anew.
        Assert.Equal(892 - NavBar.RailWidth, Tuner.Rect.Width);
        RouterSingleton.PushUrl("tune/?navigate_back=True");
        Host.Step(60);
        Assert.Equal(892, Tuner.Rect.Width);
    }

    [Fact]
    public void TheTuningLessonCanBeDoneByEarWithoutAMicrophone()
    {
        Open(address: "tune/?navigate_back=True&lesson_number=3");
        Host.UnplugMicrophone();
        Host.Step(2);
        Host.Click("By ear");
        Host.Step(30);
        Assert.Equal((TunerMode.Reference, null), (Data.Mode, MicrophoneMessage));
        // In this mode, the learner confirms the tuning after hearing each string.
        for (var i = 2; i <= 4; i++)
        {
            // Peg 1 needs no click, as the mode plays string 0 by itself. The button must not be
            // there before the last of the other three has been chosen.
            Assert.Null(Host.Stage.Scenes.Find("All four are in tune"));
            Host.Click($"Peg {i}");
            Host.Step(10);
        }

        Host.Click("All four are in tune");
        Host.Step(60);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        Assert.Single(Events, "instrument");
    }

    /// <summary>Opened by its tab, where the daily challenge leads, too.</summary>
    [Fact]
    public void TuningByEarCountsAsTuning()
    {
        Open();
        Host.Click("By ear");
        for (var i = 2; i <= 4; i++)
        {
            Host.Click($"Peg {i}");
            Host.Step(10);
        }

        var button = Host.Find("All four are in tune").Rect.WorldCorners();
        // Compares the bottom of the button with the top of the tab bar. They may touch, but not
        // overlap.
        Assert.True(button[0].Y >= Host.Find("Tab bar").Rect.WorldCorners()[1].Y);
        Host.Click("All four are in tune");
        Host.WaitFor("Songs to play");
        Assert.Single(Events, "instrument");
        Assert.Null(Host.Stage.Scenes.Find("All four are in tune"));
        // The tone doesn't continue behind the songs.
        Host.PlayedSamples = [];
        Host.Step(180);
        Assert.DoesNotContain(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.01f);
        Host.PressKey(Key.Escape);
        Host.Step(30);
        Assert.Equal("All strings are in tune. Enjoy playing!", Advice);
        // The mode is still the one by ear, so a peg sounds again once the songs are closed.
        Host.Click("Peg 1");
        Host.Step(30);
        Assert.Contains(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.01f);
    }

    [Theory]
    [InlineData("tune/", TunerType.Standard, true, false)]
    [InlineData("tune/?navigate_back=True&lesson_number=3", TunerType.Slim, false, true)]
    [InlineData("tune/?navigate_back=True", TunerType.Slim, false, false)]
    [InlineData("tune/?navigate_back=True&hide_navigation=True", TunerType.TunerFtux, true, true)]
    public void ShowsFewerControlsWhenOpenedFromALesson(string address, TunerType type, bool hasModes, bool maySkip)
    {
        Open(address: address);
        Assert.Equal((type, true), (Data.TunerType, Host.IsKeptAwake));
        // The slot named "Modes" can be there while the control of the same name inside it is
        // missing or inactive, so both are looked up.
        Assert.Equal(hasModes, Host.Stage.Scenes.Find("Modes") is { } slot && slot.Find("Modes")?.Active == true);
        Assert.Equal(maySkip, Host.Stage.Scenes.Find("Skip") is not null);
        Assert.Equal(type == TunerType.Standard, Host.Stage.Scenes.Find("Tab bar") is not null);
        if (!maySkip)
            return;
        Host.Click("Skip");
        Host.Step(60);
        Assert.Equal(("home/", false), (RouterSingleton.CurrentUrl, Host.IsKeptAwake));
        Host.WaitFor("Tab bar");
        // An address without parameters has to bring back the full page, not the reduced one of
        // the lesson before.
        RouterSingleton.HandleLink("tune/?push=true");
        Host.Step(60);
        Assert.Equal(TunerType.Standard, Data.TunerType);
    }

    [Fact]
    public void TheScreenMaySleepFiveMinutesAfterTheLastTone()
    {
        Open();
        // Moves the clock without running 21,600 frames. The two steps after it let the page
        // notice the time.
        Host.Time.Advance(TimeSpan.FromMinutes(6));
        Host.Step(2);
        Assert.False(Host.IsKeptAwake);
        Pluck(67, 1);
        Assert.True(Host.IsKeptAwake);
    }
}
