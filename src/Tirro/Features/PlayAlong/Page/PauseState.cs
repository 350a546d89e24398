namespace Tirro.PlayAlong;

/// <summary>The state of the play-along page while the song pauses. A pause during the count-in returns to the start of
/// the song.</summary>
internal sealed class PauseState : KaraokeState
{
    public override void OnEnter(IKaraokeViewContent page)
    {
        page.ShowPause();
        page.SongTransport.ContinuesAfterDrag = false;
        if (page.TransportControl is not { } transport)
            return;
        var wasCounting = transport.Counting;
        transport.Counting = transport.Transporting = false;
        if (wasCounting)
            page.RewindToStart();
    }

    public override void OnExit(IKaraokeViewContent page) => page.HidePause();
}
