namespace Tirro.PlayAlong;

/// The song is through, and the learner hears how it went.
internal sealed class EndState : KaraokeState
{
    public override void OnEnter(TirrookeViewContent page)
    {
        page.Ending.SelfAssessment.ShowSelfAssessment();
        page.TransportControl?.Transporting = false;
    }

    public override void OnExit(TirrookeViewContent page) => page.Ending.Hide();
}
