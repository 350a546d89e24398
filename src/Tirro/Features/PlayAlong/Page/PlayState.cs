using Modules.Content.Music;
using Tirro.Learning;

namespace Tirro.PlayAlong;

/// <summary>The song plays, or is counted in.</summary>
internal sealed class PlayState : KaraokeState
{
    /// <summary>A song that stands still for longer than so many frames is loading. If it turns out that it isn't, the
    /// learner is not shown the same again until it has moved.</summary>
    private const int FreezeCheckFrames = 10;

    /// <summary>Whoever has gone back to the beginning may stand a trace behind it.</summary>
    public const float StartTolerance = 0.005f;

    private float _lastPosition = -1;
    private int _framesAtPosition;

    public override void OnEnter(IKaraokeViewContent page)
    {
        if (page.Content is not { } content || page.TransportControl is not { } transport)
            return;
        // One that only had to load at its beginning goes on.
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
        // A finger that takes the last bar may lead the song back yet.
        if (!page.Movement.IsDragged)
        {
            page.Movement.Follow(transport.Position);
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
