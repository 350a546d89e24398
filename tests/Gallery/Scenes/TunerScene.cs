/*
 * Drives the tuner's displays by hand, with a slider and a button in place of measured sound.
 * Begin sets names, mode and range once the scene has started, then Choose marks the next peg and
 * Turn passes an offset to the meter, the notices and the advice. Finish confirms a peg and moves
 * on; it shares the counter turned with Choose.
 */
using Modules.Audio.Tuner;
using Tirro.Model;
using Tirro.Tuner;

namespace Gallery;

/// <summary>The parts of the tuner without a microphone. The slider sets the pitch, and the pegs turn green one after
/// another.</summary>
public static class TunerScene
{
    private const float Range = 2;

    public static SceneObject Build()
    {
        NativeTunerLogic logic = new() { Engine = new() };
        TunerMeter meter = new(logic, new("Nothing wrong", active: false));
        TunerHead head = new();
        ModeSwitch modes = new();
        TunerAdvice advice = new();
        var turned = 0;
        modes.Bind(modes.Select);

        return new("Tuner")
        {
            new Canvas(), PageFrame.Background(), new StartAction { OnStart = Begin },
            new SceneObject("Ways") { Anchored.Top(44, 20), modes.Object },
            new SceneObject("Upper half") { Anchored.Top(240, 84), meter.Object },
            new SceneObject("Advice") { Anchored.Top(24, 340), advice.Label },
            Sliders.Build(
                0.4f, part => Turn((part - 0.5f) * 2 * Range), Anchored.TopLeft(20, 372, 372, Sliders.Height)),
            Buttons.Secondary("In tune", Finish, Anchored.TopLeft(20, 424, 372, Buttons.CardHeight)),
            new SceneObject("Lower half") { Anchored.Top(330, 504), head.Object },
        };

        void Begin()
        {
            head.ShowNames(["G", "C", "E", "A"]);
            head.ShowTuned([]);
            modes.Select(TunerMode.Automatic);
            meter.Visualisation.Range = Range;
            Choose();
            // Equals the slider's first value: (0.4 - 0.5) * 2 * 2 = -0.4.
            Turn(-0.4f);
        }

        void Choose() => head.Select(turned % head.Pegs.Count, withHint: true);

        void Turn(float offset)
        {
            meter.Visualisation.OnTuningBegan();
            meter.Visualisation.ActiveLedIndex = offset;
            // The notices appear only beyond 0.5 either way, so -0.4 shows neither, while the
            // advice treats offsets below the logic's threshold as 0.
            meter.TooLow.Show(offset < -0.5f);
            meter.TooHigh.Show(offset > 0.5f);
            meter.Disc.Note.Show(NoteNames.Of(60));
            advice.ShowTurn("C", Math.Abs(offset) < logic.TuningErrorThreshold ? 0 : offset, isDone: false);
        }

        void Finish()
        {
            Turn(0);
            logic.OnTuningStateChanged.Raise(true);
            // The peg is taken before the increment. With four pegs, the fourth press marks peg 3
            // and turned becomes 4, so Choose returns to peg 0.
            head.Pegs[turned++ % head.Pegs.Count].ShowTuned(true);
            Choose();
        }
    }
}
