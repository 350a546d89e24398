/*
 * Builds three round switches and connects each to its setter on the strumming. A change goes from
 * a toggle through its event to the setter, and the state comes back through UpdateToggle, which
 * has to be called with the sounds that are on.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The three switches for what is heard on a strumming page: the metronome, the ukulele and the
/// drums.</summary>
internal sealed class BackingTrackToggle
{
    public const float Size = 52;
    public const float IconSize = 28;

    /// <summary>
    /// Pairs each toggle with its sound type, since the public scene objects don't expose the
    /// toggle inside them.
    /// </summary>
    private readonly (StrumSoundType Type, Toggle Toggle)[] _toggles;

    public BackingTrackToggle(TirroStrumming strumming)
    {
        Metronome = Build("metronome", "Metronome", strumming.SetMetronome, out var metronome);
        ExampleUke = Build("ukulele", "Ukulele", strumming.SetExampleUke, out var ukulele);
        BackingTrack = Build("jam", "Drums", strumming.SetBackingTrack, out var drums);
        _toggles =
        [
            (StrumSoundType.Metronome, metronome), (StrumSoundType.ExampleUke, ukulele),
            (StrumSoundType.BackingTrack, drums),
        ];

        static SceneObject Build(string icon, string name, Action<bool> changed, out Toggle toggle)
        {
            // Starts hidden and repeats the icon at the same size and place, so that switching on
            // changes the colours without moving anything.
            SceneObject mark = new("On", active: false)
            {
                RectNode.Fill(), new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("coral/100") },
                Parts.Icon(icon, Anchored.Middle(IconSize, IconSize), "action-primary"),
            };
            toggle = new() { Mark = mark, Changed = { changed } };
            return new(name)
            {
                Anchored.Middle(Size, Size), toggle, new FocusRing(), new HoverShade(),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken") },
                Parts.Icon(icon, Anchored.Middle(IconSize, IconSize), "text-primary"), mark,
            };
        }
    }

    public SceneObject Metronome { get; }

    public SceneObject ExampleUke { get; }

    public SceneObject BackingTrack { get; }

    /// <summary>Shows which sounds are on.</summary>
    public void UpdateToggle(List<StrumSoundType> types)
    {
        // A type missing from the list is switched off, so an empty list clears all three. No
        // event is raised, as that would call the setters again for a state that is only being
        // shown.
        foreach (var (type, toggle) in _toggles)
            toggle.SetWithoutEvent(types.Contains(type));
    }
}
