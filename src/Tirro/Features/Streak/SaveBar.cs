using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>Saves what was chosen, and says so while that is not done. It stays in sight at the lower edge, however low
/// the window is.</summary>
internal sealed class SaveBar
{
    /// <summary>What the page above it leaves free at its end.</summary>
    public const float Room = Gap + Buttons.Height + Below + Notice;

    private const float Gap = 12, Below = 52, LowBelow = 20, StripHeight = 44;

    /// <summary>The strip that warns, and what is free around it.</summary>
    private const float Notice = StripHeight + 20;

    private readonly SceneObject _warning;

    public SaveBar(string warning, Action save)
    {
        _warning = new("Not saved", active: false)
        {
            Place.Top(Notice, -Notice), PageFrame.Ground(), PageFrame.FadeAbove(),
            new SceneObject("Strip")
            {
                Place.Top(StripHeight, Notice - StripHeight - Gap, PageFrame.Margin), new FormWidth(),
                new RoundedImage { Radius = 14, Colour = Looks.Colour("yellow/50") },
                Parts.Icon("info", Place.Left(16, 20, 20), "yellow/700"),
                Parts.Text(warning, "Title 3", Place.Inside(46, 0, 12, 0), "yellow/700",
                    vertical: VerticalAlignment.Middle),
            },
        };
        var upright = Place.Bottom(Gap + Buttons.Height + Below);
        Object = new("Save bar")
        {
            upright, Screens.Places(upright, Place.Bottom(Gap + Buttons.Height + LowBelow)), PageFrame.Ground(),
            PageFrame.FadeAbove(), _warning,
            Buttons.Primary("Save", save, Place.Top(Buttons.Height, Gap, PageFrame.Margin)).With(new FormWidth()),
        };
    }

    public SceneObject Object { get; }

    public bool IsUnsaved
    {
        set => _warning.Active = value;
    }
}
