/*
 * Creates the dots and makes them clickable. Dots are kept in the order of creation, so a node
 * index counts only the nodes with a card.
 */
namespace Tirro.Learn;

// The dots at the cards.
internal sealed partial class LearnBackgroundLine
{
    private readonly List<SceneObject> _nodePoints = [];

    public float NodeRadius { get; init; } = 8;

    public bool ShowNodes { get; init; } = true;

    /// <summary>Makes a node clickable, and sets what a click does.</summary>
    public void SetNodeInteraction(int nodeIndex, Action callback)
    {
        if (nodeIndex < 0 || nodeIndex >= _nodePoints.Count)
            return;
        var button = _nodePoints[nodeIndex].GetOrAdd<Button>();
        // A second call replaces the callback. Otherwise one click would run both.
        button.Clicked.RemoveAllListeners();
        button.Clicked.AddListener(callback);
    }

    private SceneObject CreateNodePoint(BackgroundLineNode node)
    {
        SceneObject dot = new("NodePoint")
        {
            new RectNode
            {
                // Node heights grow downwards from the top, but Y grows upwards: a height of 300
                // becomes -300.
                Anchor = new(0.5f, 1), Position = new(node.Position.X, -node.Position.Y),
                SizeDelta = new(2 * NodeRadius, 2 * NodeRadius),
            },
            new RoundedImage { Colour = node.Colour, Radius = NodeRadius },
        };
        _nodePoints.Add(dot);
        return dot;
    }
}
