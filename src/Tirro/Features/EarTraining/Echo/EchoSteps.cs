/*
 * Draws a capsule with three equal parts and a marker that glides to the current one. Show maps
 * the six stages of a tune to these three steps, moves the marker and recolours the labels. The
 * marker and the labels get their places from the same method, so they line up for any number of
 * steps.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Shows the three steps for each tune, with the current one highlighted.</summary>
internal sealed class EchoSteps
{
    public const float Height = 40;

    private const float Inset = 4;
    private const float MoveSeconds = 0.25f;

    private static readonly (string Title, string Icon)[] Steps =
        [("Listen", "headphones"), ("Keep", "ear"), ("Play", "microphone")];

    /// <summary>
    /// Starts on the first step and is later moved by its anchors alone, so it keeps its place when
    /// the width changes.
    /// </summary>
    private readonly RectNode _currentMarker = CreateStepRect(0);
    private readonly (TextLabel Title, Icon Sign)[] _labels =
    [
        .. Steps.Select(static step => (
            Parts.Label(step.Title, "Button 2", "text-secondary"), new Icon { Shape = Theme.Icon(step.Icon) })),
    ];

    public EchoSteps()
    {
        Object = new("Steps")
        {
            RectNode.Fill(), new MaxFormWidth(),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken"), IsHitTestVisible = false,
            },
            new SceneObject("Inside")
            {
                RectNode.Fill(Inset), new SceneObject("Current")
                {
                    _currentMarker, new RoundedImage
                    {
                        Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1"), IsHitTestVisible = false,
                    },
                },
            }.With(_labels.Select(static (label, i) => new SceneObject("Step")
            {
                CreateStepRect(i), new HorizontalGroup { Spacing = 8, Alignment = new(0.5f) },
                new SceneObject("Icon") { new LayoutElement { Preferred = new(18) }, label.Sign },
                new SceneObject("Title") { label.Title },
            })),
        };
        // Gives the labels their first colours, since they are all created as secondary.
        Show(EarTrainingChallengeStage.Title);
    }

    public SceneObject Object { get; }

    public void Show(EarTrainingChallengeStage stage)
    {
        // Feedback and Completed have no step of their own and stay on the third, where the
        // learner has just played.
        var current = stage switch
        {
            EarTrainingChallengeStage.Title or EarTrainingChallengeStage.Listen => 0,
            EarTrainingChallengeStage.Audiate => 1,
            _ => 2,
        };
        // Serves just as the source of the target anchors and is never added to an object.
        var target = CreateStepRect(current);
        _currentMarker.TweenAnchorMin(target.AnchorMin, MoveSeconds);
        _currentMarker.TweenAnchorMax(target.AnchorMax, MoveSeconds);
        foreach (var (i, (title, icon)) in _labels.Index())
        {
            title.Colour = Theme.Colour(i == current ? "text-primary" : "text-secondary");
            icon.Colour = Theme.Colour(i == current ? "action-primary" : "text-secondary");
        }
    }

    /// <summary>
    /// Step 1 of three reaches from 1/3 to 2/3 of the width. The cast and the 1f matter, because a
    /// division of integers would give 0 for each left edge.
    /// </summary>
    private static RectNode CreateStepRect(int index) => new()
    {
        AnchorMin = new((float)index / Steps.Length, 0), AnchorMax = new((index + 1f) / Steps.Length, 1),
    };
}
