/*
 * Builds a capsule-shaped switch with three choices, each made of a toggle, an icon and a text.
 * The constructor creates the toggles in one group, then the mover for the raised capsule behind
 * the chosen one, and last the scene that holds them. Toggles, Mover and Object are exposed for
 * the page to wire up, while the labels and icons stay private and are recoloured when the mover
 * reports a selection.
 */
using Modules.Audio.Tuner;
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Tune;

/// The three ways to tune, side by side.
internal sealed class ModeSwitch
{
    public const float Width = 372;
    public const float Height = 44;

    private const float Inset = 4;
    /// <summary>
    /// The width between the two insets, split in three: (372 - 8) / 3 is about 121.3, so the
    /// choices start at about 4, 125.3 and 246.7.
    /// </summary>
    private const float Item = (Width - 2 * Inset) / 3;

    private static readonly (string Icon, string Text)[] Items =
        [("microphone", "Auto"), ("songs", "Chromatic"), ("volume", "By ear")];

    private readonly TextLabel[] _labels = [.. Items.Select(static item => Parts.Label(item.Text, "Button 2"))];
    private readonly Icon[] _icons = [.. Items.Select(static item => new Icon { Shape = Looks.Icon(item.Icon) })];

    public ModeSwitch()
    {
        ToggleGroup group = new();
        // Has to be set before Object, because Choice reads Toggles[index] while the scene is
        // built.
        Toggles = [.. Items.Select(_ => new Toggle { Group = group })];
        Mover = new()
        {
            Positions = [.. Items.Select(static (_, i) => new Vector2(Inset + i * Item, 0))],
            Size = [.. Items.Select(static _ => new Vector2(Item, Height - 2 * Inset))], OnSelected = { Colour },
        };
        Object = new SceneObject("Modes")
        {
            Place.Middle(Width, Height), group,
            new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("surface-sunken") },
            new SceneObject("Chosen")
            {
                Place.Left(Inset, Item, Height - 2 * Inset), Mover,
                new RoundedImage { Radius = Radii.Capsule, Shadow = Looks.Elevation("1") },
            },
        }.With(Items.Select((item, i) => Choice(item.Text, i)));
    }

    public SceneObject Object { get; }

    public IReadOnlyList<Toggle> Toggles { get; }

    public TuneSelectorMover Mover { get; }

    private SceneObject Choice(string text, int index) => new(text)
    {
        Place.Left(Inset + index * Item, Item, Height), new Touchable(), Toggles[index], new FocusRing(),
        new SceneObject("Content")
        {
            RectNode.Fill(), new HorizontalGroup { Spacing = 8, Alignment = new(0.5f, 0.5f) },
            new SceneObject("Icon") { new LayoutElement { Preferred = new(18, 18) }, _icons[index] },
            new SceneObject("Text") { _labels[index] },
        },
    };

    private void Colour(int selected)
    {
        // Repaints all the choices, so that the previous one loses its highlight; an index outside
        // 0 to 2 highlights none.
        for (var i = 0; i < Items.Length; i++)
        {
            _labels[i].Colour = Looks.Colour(i == selected ? "text-primary" : "text-secondary");
            _icons[i].Colour = Looks.Colour(i == selected ? "action-primary" : "text-secondary");
        }
    }
}
