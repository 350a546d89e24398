/*
 * Builds the row of play, rewind and skip buttons, each with a key as its shortcut. The
 * constructor takes the three actions and assembles the objects once; Object is the finished row,
 * and Pause is the handle by which the play button's paused look is controlled.
 */
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The play button, with buttons to jump ten seconds back and forward.</summary>
internal sealed class TransportButtons
{
    private const float PlaySize = 68;
    private const float JumpSize = 28;

    public TransportButtons(Action toggle, Action rewind, Action skip)
    {
        // One group is shared: Pause holds it, and it also sits on the "Paused" object below.
        // Whatever Pause does to it therefore affects the filled capsule and the play icon
        // together, which lie over the pause icon.
        Group pausedGroup = new();
        Pause = new() { CanvasGroup = pausedGroup };
        var play = Buttons.Primary("", toggle, Anchored.Middle(PlaySize, PlaySize)).With(
            Parts.Icon("pause", Anchored.Middle(32, 32), "icon-on-action"),
            new SceneObject("Paused")
            {
                RectNode.Fill(), Pause, pausedGroup,
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("action-primary") },
                Parts.Icon("play", Anchored.Middle(32, 32), "icon-on-action"),
            });
        play.Name = "Play";
        Object = new("Transport")
        {
            play.With(new Shortcut { Key = Key.Space }),
            BuildJumpButton("back-10", rewind, Anchored.Left(0, Buttons.IconSize, Buttons.IconSize), Key.Left),
            BuildJumpButton("forward-10", skip, Anchored.Right(0, Buttons.IconSize, Buttons.IconSize), Key.Right),
        };
    }

    public SceneObject Object { get; }

    public TirrookePauseContent Pause { get; }

    private static SceneObject BuildJumpButton(string icon, Action jump, RectNode rect, Key key) =>
        Buttons.Icon(icon, jump, rect, "text-primary", JumpSize).With(new Shortcut { Key = key });
}
