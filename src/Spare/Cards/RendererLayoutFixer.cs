using Tirro.Shell;

namespace Spare;

/// <summary>Updates the visible cards once the page has its size.</summary>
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
