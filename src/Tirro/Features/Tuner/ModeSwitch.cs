/*
 * Builds a row of three toggles over a sunken track, with a highlight that a mover places behind
 * the chosen one. The mover's OnSelected runs Show, which restyles the segments. Callers reach the
 * toggles and the mover through the properties, since nothing here listens to the toggles.
 */
using Modules.Audio.Tuner;
using Tirro.UI;

namespace Tirro.Tune;

/// The three ways to tune, side by side.
internal sealed class ModeSwitch
{
    public const float Width = 372;
    public const float Height = Segments.Height;

    private const float Inset = 4;
    /// <summary>
    /// (372 - 2 * 4) / 3 is about 121.3, so the items start at x = 4, 125.3 and 246.7.
    /// </summary>
    private const float Item = (Width - 2 * Inset) / 3;

    /// <summary>
    /// The order counts: segments, toggles and mover positions share this index.
    /// </summary>
    private static readonly (string Icon, string Text)[] Items =
        [("microphone", "Auto"), ("songs", "Chromatic"), ("volume", "By ear")];

    private readonly Segment[] _modes = [.. Items.Select(static (item, i) =>
        new Segment(item.Text, item.Icon, Place.Left(Inset + i * Item, Item, Height)))];

    public ModeSwitch()
    {
        ToggleGroup group = new();
        Toggles = [.. _modes.Select(static mode => mode.Toggle)];
        foreach (var toggle in Toggles)
            toggle.Group = group;
        Mover = new()
        {
            Positions = [.. Items.Select(static (_, i) => new Vector2(Inset + i * Item, 0))],
            Size = [.. Items.Select(static _ => new Vector2(Item, Height - 2 * Inset))], OnSelected = { Show },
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
        }.With(_modes.Select(static mode => mode.Object));
    }

    public SceneObject Object { get; }

    public IReadOnlyList<Toggle> Toggles { get; }

    public TuneSelectorMover Mover { get; }

    private void Show(int selected)
    {
        for (var i = 0; i < _modes.Length; i++)
            _modes[i].Show(i == selected, Segments.Style.Plain);
    }
}
