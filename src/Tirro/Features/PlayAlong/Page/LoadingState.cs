namespace Tirro.PlayAlong;

/// <summary>The state of the play-along page while the recording loads.</summary>
internal sealed class LoadingState : KaraokeState
{
    public override void OnEnter(IKaraokeViewContent page) => page.ShowSpinner();

    public override void Tick(IKaraokeViewContent page, IKaraokeContent content)
    {
        var transport = content.Transport;
        if (transport.IsLoading || transport.Duration < transport.Position)
            return;
        if (transport.Transporting || transport.Counting)
            page.SetPlayState();
        else
            page.SetPauseState();
    }

    public override void OnExit(IKaraokeViewContent page) => page.HideSpinner();
}
