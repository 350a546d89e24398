using Tirro.UI;

namespace Tirro.Rewards;

/// <summary>Saves what was chosen above it, and says so while that is not done.</summary>
internal sealed class SaveBar
{
    /// <summary>Below the button.</summary>
    public const float Bottom = 64;

    private readonly SceneObject _warning;

    public SaveBar(string warning, Action save)
    {
        _warning = new("Not saved", active: false)
        {
            RectNode.Fill(), new RoundedImage { Radius = 14, Colour = Looks.Colour("yellow/50") },
            Parts.Icon("info", Place.Left(16, 20, 20), "yellow/700"),
            Parts.Line(warning, "Title 3", Place.Inside(46, 0, 12, 0)),
        };
        _warning.Find(warning)?.Get<TextLabel>()?.Colour = Looks.Colour("yellow/700");
        Object = new("Save bar")
        {
            new VerticalGroup { Padding = new(0, 12, 0, 0), Spacing = 20, ForceExpand = (true, false) },
            new SceneObject("Room") { new LayoutElement { Preferred = new(-1, 44) }, _warning },
            Buttons.Primary("Save", save),
        };
    }

    public SceneObject Object { get; }

    public bool IsUnsaved
    {
        set => _warning.Active = value;
    }
}
