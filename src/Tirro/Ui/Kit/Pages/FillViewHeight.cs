namespace Tirro.UI;

/// <summary>Keeps the content of a scroll view at least as high as the view, so that flexible space can push buttons to
/// the lower edge.</summary>
internal sealed class FillViewHeight : Component, ISizeListener
{
    /// <summary>Whether to do so only in portrait. In landscape, the buttons then stay near the content.</summary>
    public bool OnlyInPortrait { get; init; }

    /// <summary>Builds an empty object that takes all the height that is left.</summary>
    public static SceneObject FlexibleSpace() => new("Flexible room") { new LayoutElement { Flexible = new(-1, 1) } };

    public void SizeChanged() => Object.GetOrAdd<ScrollView>().Content?.Object.GetOrAdd<LayoutElement>().Min =
        new(-1, OnlyInPortrait && Rect.Width > Rect.Height ? -1 : Rect.Height);

    protected override void EnableStep() => SizeChanged();
}
