/*
 * Builds one tile of the practice card on Home: a rounded square with an icon, and a label under
 * it. Both public builders pass their colours and icon to the private Build, which only draws, and
 * then add the click handler that suits the tile. No state is kept here, so a tile shows a task's
 * progress as it was when the tile was built.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.DailyPractice;

/// <summary>Builds the tile of a daily task for the card on Home, or a locked tile.</summary>
internal static class PracticeCard_HomeWidget
{
    /// <summary>
    /// The square ends this far above the bottom, and the label takes 18 of it, which leaves 10
    /// between them. PracticeSessionHomeWidgetRenderer also subtracts it to find the height of the
    /// square.
    /// </summary>
    public const float LabelHeight = 28;

    private const float Radius = 16;
    private const float ArcsHeight = 30;

    /// <summary>Builds a locked tile. A tap on it says when it opens.</summary>
    public static SceneObject BuildLockedCard() =>
        Build("Locked", "lock", "surface-sunken", null, "grey/500", "text-tertiary")
            .With(new Button { IsPointerOnly = true, Clicked = { ExplainLock } }).With(new Touchable());

    public static SceneObject Build(PracticeTaskItem task, IReadOnlyList<PracticeSessionTask> sessionTasks)
    {
        // The kind depends on the link as well as on the card type, and supplies the label, the
        // icon and the gradient.
        var kind = PracticeTaskKind.Of(task.CardType, task.Link);
        // The session may have changed since the page was built, and have fewer tasks.
        var isDone = sessionTasks.ElementAtOrDefault(task.PracticeSessionIndex)?.Completed == true;
        // A completed task keeps its label but passes no gradient, so the success colour shows and
        // the ornament is off.
        var card = isDone
            ? Build(kind.Label, "check", "surface-success", null, "green/forest", "text-success-darker")
            : Build(kind.Label, kind.Icon, "surface-white", kind.Gradient, "white/default", "text-primary");
        return card.With(new Button
        {
            Clicked =
            {
                () =>
                {
                    HomePageAnalytics.OnPracticeWidgetSelected(task.Link);
                    RouterSingleton.PushUrl(task.Link, allowExternal: true);
                },
            },
        }).With(new FocusRing { Radius = Radius }).With(new Touchable());
    }

    private static void ExplainLock() => ToastManager.Show(
        "Your daily practice opens after a few modules.", Theme.Icon("lock"), position: ToastPosition.Bottom,
        endsWithPage: true);

    /// <summary>
    /// A gradient takes precedence over the background: the image is then coloured white and the
    /// background name isn't looked up. With a null gradient, the background colour fills the tile.
    /// </summary>
    private static SceneObject Build(
        string label, string icon, string background, string? gradient, string iconColour,
        string textColour) => new(label)
    {
        new SceneObject("Tile")
        {
            // The mask has the same radius as the image, so that the arcs of the ornament are cut
            // off at the rounded corners.
            Anchored.Inside(0, 0, 0, LabelHeight), new Mask { Radius = Radius },
            new RoundedImage
            {
                Radius = Radius, Colour = gradient is null ? Theme.Colour(background) : Colour.White,
                Gradient = gradient is null ? null : Theme.Gradient(gradient),
            },
            new SceneObject("Ornament", active: gradient is not null)
            {
                new RectNode { Anchor = new(1, 0), Pivot = new(1, 0), SizeDelta = Vector2.Zero },
            }.With(Parts.Arcs(0, 0, ArcsHeight, 0.18f)),
            Parts.Icon(icon, Anchored.Middle(30, 30), iconColour),
        },
        Parts.Text(label, "Button 2", Anchored.Bottom(18), textColour, HorizontalAlignment.Center),
    };
}
