using Modules.Content.Music;
using Tirro.Shell;

namespace Tirro.PlayAlong;

/// <summary>The state of the play-along page while the song plays or is counted in.</summary>
internal sealed class PlayState : KaraokeState
{
    /// <summary>If the position stays the same for more than this many frames, the song counts as loading. Unless
    /// it really loads, this happens again only after it has moved.</summary>
    private const int FreezeCheckFrames = 10;

    /// <summary>How far from 0 a song may be and still count as at its start, in measures.</summary>
    public const float StartTolerance = 0.005f;

    private float _lastPosition = -1;
    private int _framesAtPosition;

    public override void OnEnter(IKaraokeViewContent page)
    {
        if (page.Content is not { } content || page.TransportControl is not { } transport)
            return;
        // A song that only had to load at its start continues without another count-in.
        if (transport.Position < StartTolerance
            && transport is AudioSession { ShouldCountIn: true, Transporting: false })
        {
            transport.Counting = true;
            page.BeginTracking(content.SongId);
        }
        else
        {
            transport.Transporting = true;
        }

        page.SceneData.OnPlay.Raise(content.SongId);
        page.HidePause();
    }

    public override void Tick(IKaraokeViewContent page, IKaraokeContent content)
    {
        var transport = content.Transport;
        // While a finger holds the slider, the song can't end.
        if (!page.SongTransport.IsDragged)
        {
            page.SongTransport.UpdatePlayingPosition(transport.Position);
            if (page.CheckForSongCompletion())
                page.CompleteSong();
            if (page.IsSongEnding)
                page.SongEnded();
        }

        if (!transport.Transporting)
        {
            _framesAtPosition = 0;
            return;
        }

        NoticeQueue.MarkPlaying();

        if (transport.Position != _lastPosition)
        {
            _lastPosition = transport.Position;
            _framesAtPosition = 0;
        }
        else if (++_framesAtPosition == FreezeCheckFrames + 1
            || _framesAtPosition > FreezeCheckFrames && transport.IsLoading)
        {
            page.SetLoadingState();
        }
    }
}
