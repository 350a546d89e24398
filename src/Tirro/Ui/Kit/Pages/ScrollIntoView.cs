namespace Tirro.UI;

/// <summary>Scrolls to its object as soon as that is there, or is switched on. In a low window nobody would see that it
/// has come.</summary>
internal sealed class ScrollIntoView : Behaviour
{
    /// <summary>Free around it.</summary>
    public float Margin { get; init; } = 24;

    protected override void EnableStep() => StartRoutine(Show());

    private IEnumerator<Wait> Show()
    {
        // It gets its place first.
        yield return Wait.EndOfFrame;
        Object.GetAbove<ScrollView>()?.Reveal(Rect, Margin);
    }
}
