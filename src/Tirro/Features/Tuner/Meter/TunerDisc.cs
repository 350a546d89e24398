/*
 * Assembles the disc once, in the constructor, and hands its parts to two components. TunerNote
 * writes the letter, octave, frame colour and listening icon when its methods are called, while
 * TuneInTuneHelper receives the name, check marks, label, rings and tuner logic. TunerMeter places
 * Object in its scene, and the page drives the disc through Note and InTuneAnimation.
 */
using Modules.Audio.Tuner;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The disc in the middle of the meter: the note that is heard, a ring that fills while a string stays in
/// tune, and the check mark when it is done.</summary>
internal sealed class TunerDisc
{
    public const float Size = 136;

    private const float RingWidth = 5;

    public TunerDisc(Vector2 centre, NativeTunerLogic logic)
    {
        // Both labels stay empty until TunerNote.Show splits a name at the space: "C# 4" gives the
        // letter C with a raised # and the octave 4.
        var letter = Parts.Label("", "Note", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        var octave = Parts.Label("", "Title 3", "text-tertiary", HorizontalAlignment.Center);
        RoundedImage frame = new() { Radius = CornerRadius.Capsule, Colour = Theme.Colour("tuner-frame-idle") };
        var listening = Parts.Icon("microphone", Anchored.Middle(44, 44), "tuner-idle");
        Note = new() { Letter = letter, Octave = octave, Frame = frame, Listening = listening };
        Ring ring = new() { Thickness = RingWidth, Amount = 0, Colour = Theme.Colour("icon-success") };
        SceneObject name = new("Note")
        {
            RectNode.Fill(), new SceneObject("Letter") { RectNode.Fill(), letter },
            new SceneObject("Octave") { Anchored.Bottom(20, 12), octave }, listening,
        };
        var small = BuildCheckMark("Small check", 26, 28);
        var big = BuildCheckMark("Big check", 78, 0);
        var label = Parts.Text(
            "In tune", "Title 2", Anchored.Middle(120, 24, 0, -18), "text-success", HorizontalAlignment.Center);
        // Has the same inset and thickness as the ring in "Fill", so that the two coincide.
        SceneObject track = new("Track")
        {
            RectNode.Fill(-RingWidth), new Ring { Thickness = RingWidth, Colour = Theme.Colour("bar-track") },
        };
        // These must be the same instances as those placed in the tree below, or the helper would
        // work on objects that aren't in the scene.
        InTuneAnimation = new()
        {
            NoteText = name, IntuneText = label, SmallCheck = small, BigCheck = big, Ring = ring,
            RingBackground = track, Tuner = logic,
        };
        // Turns the centre into a top left corner: TunerMeter passes (206, 168), so the disc
        // starts at (138, 100).
        Object = new("Disc")
        {
            Anchored.TopLeft(centre.X - Size / 2, centre.Y - Size / 2, Size, Size), Note, InTuneAnimation,
            new SceneObject("Frame") { RectNode.Fill(-4), frame }, track,
            new SceneObject("Fill") { RectNode.Fill(-RingWidth), ring },
            new SceneObject("Ground")
            {
                RectNode.Fill(), new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") },
            },
            name, small, big, label,
        };
    }

    public SceneObject Object { get; }

    public TunerNote Note { get; }

    public TuneInTuneHelper InTuneAnimation { get; }

    private static SceneObject BuildCheckMark(string name, float size, float y) => new(name)
    {
        Anchored.Middle(size, size, 0, y),
        new Icon { Shape = Theme.Icon("check"), Colour = Theme.Colour("icon-success") },
    };
}
