/*
 * Offers the tuning modes as a row of toggles and translates between a TunerMode and its index in
 * the row. A press travels from the toggle through the callback given to Bind, and the page
 * answers by calling Select, which moves the highlight. Select sets the toggle without an event,
 * so that this round trip doesn't start again.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The three ways to tune, side by side.</summary>
internal sealed class ModeSwitch
{
    public const float Width = 372;
    public const float Height = Segments.Height;

    private const float Inset = 4;
    private const float ItemWidth = (Width - 2 * Inset) / 3;

    /// <summary>
    /// The index of an entry is also that of its segment and mover position. Chromatic is 1 and
    /// starts at x = 4 + 121.3 = 125.3.
    /// </summary>
    private static readonly (TunerMode Mode, string Icon, string Text)[] Modes =
    [
        (TunerMode.Automatic, "microphone", "Auto"), (TunerMode.Chromatic, "songs", "Chromatic"),
        (TunerMode.Reference, "volume", "By ear"),
    ];

    private readonly TuneSelectorMover _mover;
    private readonly Segment[] _segments = [.. Modes.Select(static (item, i) =>
        new Segment(item.Text, item.Icon, Anchored.Left(Inset + i * ItemWidth, ItemWidth, Height)))];

    public ModeSwitch()
    {
        ToggleGroup group = new();
        foreach (var mode in _segments)
            mode.Toggle.Group = group;
        _mover = new()
        {
            Positions = [.. Modes.Select(static (_, i) => new Vector2(Inset + i * ItemWidth, 0))],
            Size = [.. Modes.Select(static _ => new Vector2(ItemWidth, Height - 2 * Inset))], OnSelected = { Show },
        };
        Object = new SceneObject("Modes")
        {
            Anchored.Middle(Width, Height), group,
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken") },
            new SceneObject("Chosen")
            {
                Anchored.Left(Inset, ItemWidth, Height - 2 * Inset), _mover,
                new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") },
            },
        }.With(_segments.Select(static mode => mode.Object));
    }

    public SceneObject Object { get; }

    /// <summary>Calls back with each mode that the learner selects.</summary>
    public void Bind(Action<TunerMode> modeSelected)
    {
        for (var i = 0; i < Modes.Length; i++)
        {
            // Each listener needs its own copy: a lambda that captured i would see its final
            // value, 3, and index past the end.
            var mode = Modes[i].Mode;
            _segments[i].Toggle.Changed.AddListener(isOn =>
            {
                // A toggle that goes off also reports a change, which isn't a selection.
                if (isOn)
                    modeSelected(mode);
            });
        }
    }

    /// <summary>Shows a mode as selected, without calling back.</summary>
    public void Select(TunerMode mode)
    {
        // The mode must be in Modes, otherwise the index is -1 and the next line throws. Manual
        // isn't, so the page returns before calling this for it.
        var index = Array.FindIndex(Modes, item => item.Mode == mode);
        _segments[index].Toggle.SetWithoutEvent(true);
        _mover.Selected(index);
    }

    private void Show(int selected)
    {
        for (var i = 0; i < _segments.Length; i++)
            _segments[i].Show(i == selected, Segments.Style.Plain);
    }
}
