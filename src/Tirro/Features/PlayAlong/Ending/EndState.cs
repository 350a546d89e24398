namespace Tirro.PlayAlong;

/// <summary>The song is through, and the learner hears how it went. Who comes back to a known result is not asked
/// again.</summary>
internal sealed class EndState(SongResult? known = null) : KaraokeState
{
    public override void OnEnter(IKaraokeViewContent page)
    {
        if (known is null)
            page.ShowSongSelfAssessmentScreen();
        else
            page.ShowEndScreen(known);
        page.TransportControl?.Transporting = false;
    }

    public override void OnExit(IKaraokeViewContent page) => page.HideEndScreen();
}
