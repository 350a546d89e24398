namespace Tirro.PlayAlong;

/// <summary>The state of the play-along page after the last bar. It asks the learner to rate the song, unless the
/// result is known already.</summary>
internal sealed class EndState(SongResult? result = null) : KaraokeState
{
    public override void OnEnter(IKaraokeViewContent page)
    {
        if (result is null)
            page.ShowSongSelfAssessmentScreen();
        else
            page.ShowEndScreen(result);
        page.TransportControl?.Transporting = false;
    }

    public override void OnExit(IKaraokeViewContent page) => page.HideEndScreen();
}
