namespace Tirro.PlayAlong;

/// <summary>The state of the play-along page while the recording loads.</summary>
internal sealed class LoadingState : KaraokeState
{
    public override void OnEnter(IKaraokeViewContent page) => page.ShowSpinner();

    public override void Tick(IKaraokeViewContent page, IKaraokeContent content)
    {
        var transport = content.Transport;
        // Whether the song plays is known once the slider is released.
        if (transport.IsLoading || transport.Duration < transport.Position || page.SongTransport.IsDragged)
            return;
        if (transport.Transporting || transport.Counting)
            page.SetPlayState();
        else
            page.SetPauseState();
    }

    public override void OnExit(IKaraokeViewContent page) => page.HideSpinner();
}
