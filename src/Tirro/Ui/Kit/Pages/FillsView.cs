namespace Tirro.UI;

/// <summary>Keeps the content of a scroll view at least as high as the view, so that flexible room in it pushes what
/// follows down to the lower edge.</summary>
internal sealed class FillsView : Component, ISizeChanged
{
    public void SizeChanged() =>
        Object.Require<ScrollView>().Content?.Object.Require<LayoutElement>().Min = new(-1, Rect.Height);

    protected override void EnableStep() => SizeChanged();
}
