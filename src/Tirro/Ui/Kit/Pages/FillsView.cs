namespace Tirro.UI;

/// <summary>Keeps the content of a scroll view at least as high as the view, so that flexible room in it pushes what
/// follows down to the lower edge.</summary>
internal sealed class FillsView : Component, ISizeChanged
{
    /// <summary>In a higher window what is pushed down stays near to what it belongs to.</summary>
    public float Highest { get; init; } = float.MaxValue;

    public static SceneObject Room() => new("Flexible room") { new LayoutElement { Flexible = new(-1, 1) } };

    public void SizeChanged() => Object.Require<ScrollView>().Content?.Object.Require<LayoutElement>().Min =
        new(-1, Math.Min(Rect.Height, Highest));

    protected override void EnableStep() => SizeChanged();
}
