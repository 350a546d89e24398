using Modules.Audio.Tuner;
using Tirro.Tune;

namespace Gallery;

/// The parts of the tuner without an ear: the slider is the string, and the pegs turn green one after the other.
public static class TunerScene
{
    private const float Range = 2;

    public static SceneObject Build()
    {
        NativeTunerLogic logic = new() { Engine = new() };
        TunerMeter meter = new(logic, new("Nothing wrong", active: false));
        TunerHead head = new();
        ModeSwitch modes = new();
        var (advice, turned) = (new TextLabel(), 0);
        TunerAdvice words = new(advice);
        advice.Style = Looks.Text("Body 1") with { Align = HorizontalAlignment.Center };
        advice.Colour = Looks.Colour("text-primary");
        for (var i = 0; i < modes.Toggles.Count; i++)
        {
            var place = i;
            modes.Toggles[i].Changed.AddListener(_ => modes.Mover.Selected(place));
        }

        return new("Tuner")
        {
            new Canvas(), PageFrame.Ground(), new Starting { Begin = Begin },
            new SceneObject("Ways") { Place.Top(44, 20), modes.Object },
            new SceneObject("Upper half") { Place.Top(240, 84), meter.Object },
            new SceneObject("Advice") { Place.Top(24, 340), advice },
            Sliders.Build(0.4f, part => Turn((part - 0.5f) * 2 * Range), Place.At(20, 372, 372, Sliders.Height)),
            Buttons.Secondary("In tune", Finish, Place.At(20, 424, 372, Buttons.CardHeight)),
            new SceneObject("Lower half") { Place.Top(330, 504), head.Object },
        };

        void Begin()
        {
            var labels = new[] { "G", "C", "E", "A" };
            for (var i = 0; i < labels.Length; i++)
            {
                head.Pegs[i].Label.Text = labels[i];
                head.Pegs[i].ShowTuned(false);
            }

            modes.Mover.Selected(0);
            meter.Visualisation.Range = Range;
            Choose();
            Turn(-0.4f);
        }

        void Choose()
        {
            for (var i = 0; i < head.Pegs.Count; i++)
                head.Pegs[i].Select(i == turned % head.Pegs.Count, withHint: true);
        }

        void Turn(float offset)
        {
            meter.Visualisation.OnTuningBegan();
            meter.Visualisation.ActiveLedIndex = offset;
            meter.TooLow.Show(offset < -0.5f);
            meter.TooHigh.Show(offset > 0.5f);
            meter.Disc.Note.Show(NoteNames.Of(60));
            words.Turn("C", Math.Abs(offset) < logic.TuningErrorThreshold ? 0 : offset, isDone: false);
        }

        void Finish()
        {
            Turn(0);
            logic.OnTuningStateChanged.Raise(true);
            head.Pegs[turned++ % head.Pegs.Count].ShowTuned(true);
            Choose();
        }
    }
}
