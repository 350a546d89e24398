using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Play and pause on one large button, and ten seconds back and on beside it.</summary>
internal sealed class TransportButtons
{
    private const float PlaySize = 68;
    private const float JumpSize = 28;

    public TransportButtons(Action toggle, Action back, Action on)
    {
        Group face = new();
        Pause = new() { CanvasGroup = face };
        var play = Buttons.Primary("", toggle, Place.Middle(PlaySize, PlaySize)).With(
            Parts.Icon("pause", Place.Middle(32, 32), "icon-on-action"),
            new SceneObject("Paused")
            {
                RectNode.Fill(), Pause, face,
                new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("action-primary") },
                Parts.Icon("play", Place.Middle(32, 32), "icon-on-action"),
            });
        play.Name = "Play";
        Object = new("Transport")
        {
            play.With(new Shortcut { Key = Key.Space }),
            Jump("back-10", back, Place.Left(0, Buttons.IconSize, Buttons.IconSize), Key.Left),
            Jump("forward-10", on, Place.Right(0, Buttons.IconSize, Buttons.IconSize), Key.Right),
        };
    }

    public SceneObject Object { get; }

    public TirrookePauseContent Pause { get; }

    private static SceneObject Jump(string icon, Action jump, RectNode place, Key key) =>
        Buttons.Icon(icon, jump, place, "text-primary", JumpSize).With(new Shortcut { Key = key });
}
