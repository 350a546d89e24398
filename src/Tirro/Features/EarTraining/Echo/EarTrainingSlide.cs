using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A page of a <see cref="SwipeSlidesCollection"/>.</summary>
internal class EarTrainingSlide : Behaviour
{
    public EarTrainingSlide(SceneObject content) => content.Add(this);

    /// <summary>What it holds besides comes below one another.</summary>
    public EarTrainingSlide(string title, string? text) : this(new(title)
    {
        new VerticalGroup { Spacing = 20, ForceExpand = (true, false) }, new ReadingWidth { Top = 40 },
        new SceneObject("Title") { Centred(title, "Heading 1") },
    })
    {
        if (text is not null)
            Object.Add(new SceneObject("Text") { Centred(text, "Body 1") });
    }

    public SceneEvent SlidedInto { get; init; } = new();

    public SceneEvent SlidedAway { get; init; } = new();

    /// <summary>Whether a finger may move it.</summary>
    public bool Swipeable { get; init; } = true;

    public bool AllowBackwards { get; init; } = true;

    protected static TextLabel Centred(string text, string style) =>
        Parts.Label(text, style, null, HorizontalAlignment.Center);
}
