/*
 * Gives the song tests their way to open a song page, wait for the song and start it. Player is
 * looked up at each use, so it follows a page that was closed and opened again.
 */
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>Opens and plays packaged songs in the running application.</summary>
public abstract class SongPageTest : ApplicationTest
{
    protected const string Address = "karaoke/101/player/";

    private protected TirrookeViewContent Player => Host.Stage.Scenes.Find<TirrookeViewContent>()!;

    protected ITransportControl Transport => Player.TransportControl!;

    /// <summary>
    /// Also false while there is no page or no transport, so it can be polled before either exists.
    /// </summary>
    protected bool HasSong => Host.Stage.Scenes.Find<TirrookeViewContent>() is { TransportControl.IsLoading: false };

    protected void Open(string address = Address, bool isFirstSong = false)
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open(address, model => model with
        {
            TirrookeData = model.TirrookeData with { TutorialShown = !isFirstSong },
        });
    }

    /// <summary>
    /// Returns once the song is really moving, which needs a button that shows Play at the
    /// beginning.
    /// </summary>
    protected void Play()
    {
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        Host.Click("Play");
        Host.StepQuicklyUntil(() => Transport.Transporting);
    }
}
