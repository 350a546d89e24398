namespace Tirro.Browser;

using Orvo.Core;

/// <summary>Looks once more which cards are in view when a page has found its size.</summary>
public sealed class RendererLayoutFixer : Behaviour
{
    public required CardListRenderer ContentRenderer { get; init; }

    protected override void StartStep() => CoroutineHost.StartCoroutine(RecheckLayout());

    private IEnumerator<Wait> RecheckLayout()
    {
        yield return Wait.NextFrame;
        yield return Wait.NextFrame;
        if (ContentRenderer.Exists)
            ContentRenderer.ViewDidScroll();
    }
}
