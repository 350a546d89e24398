namespace Tirro.UI;

/// <summary>Scrolls to its object when that is enabled, since it could be outside a low window.</summary>
internal sealed class ScrollIntoView : Behaviour
{
    /// <summary>The space around the object.</summary>
    public float Margin { get; init; } = 24;

    protected override void EnableStep() => StartRoutine(Show());

    private IEnumerator<Wait> Show()
    {
        // Waits for the layout.
        yield return Wait.EndOfFrame;
        Object.GetAbove<ScrollView>()?.Reveal(Rect, Margin);
    }
}
