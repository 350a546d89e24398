/*
 * Plays sounds into the microphone of a headless tuner and records when it first reports a tuned
 * string and when its needle first moves. The constructor wires the logic to the needle and to
 * InTuneAfter. Callers choose a string with Mean, then call Hear, then read the two results, which
 * the next Hear clears.
 */
using Cairnel;
using Modules.Audio.Tuner;
using Support.Sounds;
using Tirro.Tuner;

namespace Figures;

/// <summary>A tuner with a simulated microphone.</summary>
internal sealed class Listener : IDisposable
{
    private const float WholeTurn = 66;
    private const float VisibleTurn = 0.5f;

    private readonly HeadlessHost _host = new();
    /// <summary>
    /// A median over one value is that value, so this filter adds no delay.
    /// </summary>
    private readonly NativeTunerLogic _logic =
        new() { Engine = new() { MedianFilterSize = 1 }, InTuneFreezeDuration = 0.2f };
    private readonly TunerLedStrip _needle;
    private double _began;

    /// <summary>
    /// Takes four note numbers, one for each label. With 69, 64, 60 and 67 the pitch range becomes
    /// 48 to 73.
    /// </summary>
    public Listener(params int[] strings)
    {
        Modules.Audio.Cairnel.Begin();
        SampleInput.IsSynchronous = true;
        new TunerInstrumentDefinition("Ukulele", strings, ["A", "E", "C", "G"]).Activate();
        RectNode left = new() { Rotation = WholeTurn }, right = new() { Rotation = -WholeTurn }, pointer = new();
        _needle = new() { Left = left, Right = right, Pointer = pointer, PointerCanvasGroup = new(), Range = 2 };
        _logic.OnTuneOffsetChanged.AddListener(offset => _needle.ActiveLedIndex = offset);
        // The state can change repeatedly during a sound; only the first time in tune is kept.
        _logic.OnTuningStateChanged.AddListener(isInTune =>
        {
            if (isInTune)
                InTuneAfter ??= Now;
        });
        _host.Stage.MicrophoneConsent.IsGiven = true;
        _host.Stage.Scenes.Load("Tuner", new SceneObject("Tuner")
        {
            _logic.Engine, _logic, _needle, new SceneObject("Left") { left }, new SceneObject("Right") { right },
            new SceneObject("Pointer") { pointer },
        });
        _logic.SetPitchRange(strings.Min() - 12, strings.Max() + 4);
    }

    /// <summary>The seconds until the string was reported as tuned, or null.</summary>
    public double? InTuneAfter { get; private set; }

    /// <summary>The seconds until the needle moved visibly.</summary>
    public double? NeedleAfter { get; private set; }

    private double Now => _host.Stage.Clock.UnscaledTime - _began;

    /// <summary>The selected string, or null for automatic selection.</summary>
    public void Mean(int? tunerString)
    {
        _logic.StringSelectionMode = tunerString is null
            ? TunerLogicBase.StringSelection.Automatic
            : TunerLogicBase.StringSelection.Manual;
        _logic.TargetString = tunerString ?? -1;
    }

    /// <summary>
    /// Rests before it clears the results, so that movement left from the previous sound isn't
    /// counted. It then steps 60 frames for each second of sound and one more: one second takes 61.
    /// </summary>
    public void Hear(float[] sound)
    {
        Rest();
        (InTuneAfter, NeedleAfter, _began) = (null, null, _host.Stage.Clock.UnscaledTime);
        _host.PlayIntoMicrophone(sound);
        for (var i = sound.Length * 60L / Sound.Rate; i >= 0; i--)
        {
            _host.Step();
            if (Math.Abs(_needle.Pointer.Rotation) > VisibleTurn)
                NeedleAfter ??= Now;
        }
    }

    public void Dispose() => _host.Dispose();

    /// <summary>Waits until the needle has returned to the middle.</summary>
    private void Rest()
    {
        _host.PlayIntoMicrophone([]);
        _host.Step(60);
        // Set only after a second of silence, when the logic should no longer move the needle
        // itself; the frames after it give the needle time to return.
        _needle.ActiveLedIndex = 0;
        _host.Step(90);
    }
}
