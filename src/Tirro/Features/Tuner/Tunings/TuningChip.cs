using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>A button with the name of the tuning. It opens the page on which the learner can choose another
/// one.</summary>
internal static class TuningChip
{
    private const float Height = 36;

    public static SceneObject Build(RectNode rect)
    {
        var label = Parts.Label("", "Button 2", "text-primary");
        rect.Height = Height;
        return new("Tuning")
        {
            rect, new TunePageCurrentTuning { Mesh = label, Detail = static tuning => " · " + StringsOf(tuning) },
            new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") }, new Button(),
            new FocusRing(), new HoverShade(), new UIHighlightable(),
            new SimpleButton { OnClick = { static () => RouterSingleton.PushUrl(TuningSettingsPage.PageUrl) } },
            new HorizontalGroup { Padding = new(14, 0, 10, 0), Spacing = 6, Alignment = new(0, 0.5f) },
            new SizeToContent { Horizontal = Fit.Preferred },
            new SceneObject("Text") { label },
            Parts.Icon("chevron-down", Anchored.Middle(16, 16), "text-secondary")
                .With(new LayoutElement { Preferred = new(16) }),
        };
    }

    /// <summary>Returns the notes of the open strings, such as "GCEA".</summary>
    public static string StringsOf(TuningType tuning) =>
        string.Concat(UkuleleModel.GetStrings(tuning).Select(ChordNames.GetPrintedName));
}
