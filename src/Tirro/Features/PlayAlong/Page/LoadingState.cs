namespace Tirro.PlayAlong;

/// <summary>Until the recording can be played; then the page goes on as the song does.</summary>
internal sealed class LoadingState : KaraokeState
{
    public override void OnEnter(TirrookeViewContent page) => page.ShowSpinner();

    public override void Tick(TirrookeViewContent page, IKaraokeContent content)
    {
        var transport = content.Transport;
        if (transport.IsLoading || transport.Duration < transport.Position)
            return;
        if (transport.Transporting || transport.Counting)
            page.States.Play();
        else
            page.States.Pause();
    }

    public override void OnExit(TirrookeViewContent page) => page.HideSpinner();
}
