/*
 * Plays generated plucks, speech, claps and silence into the host's simulated microphone and
 * checks which string the tuner targets and when it reports it in tune. The constructor sets up
 * audio input and collects the in-tune reports in _inTune; StartTuner then activates an instrument
 * and shows the logic, and has to run before a sound is played. Hear steps the host past the end
 * of a sound, so the assertions after it see the whole of it. Strings count from 0 against the
 * order of the pitches: for 69, 64, 60, 67, string 0 is 67.
 */
using Modules.Audio.Tuner;
using Support.Sounds;

namespace Audio.Tests;

/// <summary>The tuner with a synthetic microphone signal.</summary>
public sealed class TunerTests : StageTest
{
    private readonly NativeTunerLogic _logic =
        new() { Engine = new(), StringSelectionMode = TunerLogicBase.StringSelection.Automatic };
    private readonly List<int> _inTune = [];

    public TunerTests()
    {
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        _logic.OnTuningStateChanged.AddListener(isInTune =>
        {
            if (isInTune)
                _inTune.Add(_logic.TargetString);
        });
    }

    /// <summary>
    /// Instance is static and would otherwise carry over into the next test.
    /// </summary>
    protected override void CleanUp() => TunerInstrumentDefinition.Instance = null;

    private void StartTuner(int[] pitches)
    {
        new TunerInstrumentDefinition("Ukulele", pitches, ["G", "C", "E", "A"]).Activate();
        Show(new SceneObject("Tuner") { _logic.Engine, _logic });
    }

    private void Hear(float[] sound)
    {
        Host.PlayIntoMicrophone(sound);
        // The sound's length in seconds times 60 steps, rounded up, plus one: half a second takes
        // 31 steps.
        Host.Step((int)Math.Ceiling(sound.Length * 60.0 / Sound.Rate) + 1);
    }

    private static float[] Pluck(double note, double seconds = 2) =>
        AdditiveString.Play(new Pluck { Note = note, Seconds = seconds }).WithStruckLevel(0.05);

    [Theory]
    [InlineData(69, 64, 60, 67)]
    [InlineData(69, 64, 60, 55)]
    [InlineData(71, 66, 62, 69)]
    [InlineData(64, 59, 55, 50)]
    public void EachStringIsReportedInTuneOnceAsItIsTunedUp(params int[] pitches)
    {
        StartTuner(pitches);
        for (var i = 0; i < 4; i++)
        {
            var pitch = pitches[3 - i];
            // The three plucks approach the pitch from below, and the last ends 0.01 above it. The
            // exact list at the end fails if a string is reported twice or out of order.
            foreach (var off in new[] { -0.45, -0.2, 0.01 })
                Hear(Pluck(pitch + off));
            Assert.Equal(i, _logic.TargetString);
            Hear(Sound.Silence(0.5));
            Assert.False(_logic.HasSignal);
        }

        Assert.Equal([0, 1, 2, 3], _inTune);
    }

    [Theory]
    [InlineData(0.02, true)]
    [InlineData(-0.02, true)]
    [InlineData(0.08, false)]
    [InlineData(-0.08, false)]
    public void DecidesWithinASecondWhetherAStringIsInTune(double off, bool isGood)
    {
        StartTuner([69, 64, 60, 67]);
        foreach (var pitch in new[] { 67, 60, 64, 69 })
        {
            Hear(Pluck(pitch + off, 1));
            Assert.Equal(isGood, _inTune.Count > 0);
            Hear(Sound.Silence(1));
            // Clearing the list lets the next string be judged on its own pluck.
            _inTune.Clear();
        }
    }

    [Fact]
    public void SpeechClapsAndHumNeverCountAsInTune()
    {
        StartTuner([69, 64, 60, 67]);
        for (var seed = 1; seed <= 3; seed++)
        {
            foreach (var noise in new[]
            {
                Speech.Talk(6, 0.05, 120, seed), Speech.Talk(6, 0.05, 210, seed), Noise.Claps(4, 0.05, seed),
                Noise.Hum(4, 0.01, 50, seed), Noise.Pink(3, 0.02, seed),
            })
            {
                Hear(noise);
            }
        }

        // Nothing is cleared between the noises, so this one check covers all fifteen.
        Assert.Empty(_inTune);
    }

    /// <summary>A string that was right for a moment mustn't count as tuned while it isn't played.</summary>
    [Fact]
    public void ABriefToneBeforeSilenceDoesNotCountAsInTune()
    {
        StartTuner([69, 64, 60, 67]);
        Hear(Pluck(67, 0.35));
        Hear(Sound.Silence(3));
        Assert.Empty(_inTune);
        Assert.False(_logic.HasSignal);
    }

    /// <summary>The stopped tone must not be taken for the next string.</summary>
    [Fact]
    public void AStoppedToneDoesNotCountForAnotherString()
    {
        StartTuner([69, 64, 60, 67]);
        _logic.StringSelectionMode = TunerLogicBase.StringSelection.Manual;
        _logic.InTuneFreezeDuration = 0.2f;
        // Hear would step through the whole pluck. Stepping by hand stops at the first report, and
        // the empty sound then cuts the tone off.
        Host.PlayIntoMicrophone([.. Pluck(67)]);
        Host.StepUntil(() => _inTune.Count > 0);
        Host.PlayIntoMicrophone([]);
        Host.Step(60);
        Assert.False(_logic.HasSignal);
        // String 1 is now the target while the last pitch heard belonged to string 0. Two seconds
        // without sound must add no report.
        _logic.TargetString = 1;
        Host.Step(120);
        Assert.Equal([0], _inTune);
    }

    /// <summary>The tuner keeps the last pitch when no more samples arrive.</summary>
    [Fact]
    public void KeepsTuningAfterTheMicrophoneIsReconnected()
    {
        StartTuner([69, 64, 60, 67]);
        Hear(Pluck(67, 0.3));
        Assert.True(_logic.HasSignal);
        Host.UnplugMicrophone();
        Host.Step(120);
        Assert.False(_logic.HasSignal);
        Host.HasMicrophone = true;
        Host.Step(70);
        // The 0.3 seconds heard before unplugging must not be completed into a report by the
        // reconnected microphone.
        Assert.Empty(_inTune);
        Hear(Pluck(67, 1));
        Assert.Equal([0], _inTune);
    }

    [Fact]
    public void ShowsTheNearestNoteIfThePitchIsFarFromEveryString()
    {
        StartTuner([69, 64, 60, 67]);
        // 62.2 lies 1.8 below the string at 64 and 2.2 above the one at 60. No string is targeted,
        // and the offset is measured from note 62.
        Hear(Pluck(62.2));
        Assert.Equal(-1, _logic.TargetString);
        Assert.Equal(0.2f, _logic.TuningOffset, 0.03f);
        _logic.SelectNearestString = true;
        Hear(Pluck(62.2));
        // Now 64 wins as the nearer string; it is second in the pitches and therefore string 2.
        Assert.Equal(2, _logic.TargetString);
    }
}
