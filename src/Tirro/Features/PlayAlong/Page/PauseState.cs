namespace Tirro.PlayAlong;

/// <summary>Whoever stops while the beats are counted begins at the beginning again.</summary>
internal sealed class PauseState : KaraokeState
{
    public override void OnEnter(IKaraokeViewContent page)
    {
        page.ShowPause();
        if (page.TransportControl is not { } transport)
            return;
        var wasCounting = transport.Counting;
        transport.Counting = transport.Transporting = false;
        if (wasCounting)
            page.RewindToStart();
    }

    public override void OnExit(IKaraokeViewContent page) => page.HidePause();
}
