using Modules.Audio.Player;
using Orvo.Core.Extensions.Promise;

namespace Modules.Content.Music;

/// <summary>Owns the application's player, and creates a transport for each song.</summary>
public sealed class MusicEngine : BasicObject
{
    private IAudioPlayer? _audioPlayer;

    public Promise<MusicEngine> BeginPromise { get; } = new();

    /// <summary>Creates the player. Has to be called before a song is loaded.</summary>
    public Promise<MusicEngine> Begin(Func<SceneObject> audioPlayerTemplate)
    {
        Log.Message("MusicEngine.Begin");
        var player = audioPlayerTemplate();
        Stage.Running.Scenes.Persistent.Add(player);
        _audioPlayer = player.Components.OfType<IAudioPlayer>().FirstOrDefault()
            ?? throw new InvalidOperationException($"The template \"{player.Name}\" has no audio player.");
        BeginPromise.Resolve(this);
        return BeginPromise;
    }

    /// <summary>Loads a song. Cancelling the token closes the song, even after it has loaded.</summary>
    public Promise<ITransportControl> MusicForContent(
        ISongMusicAttributes songMusicAttributes, ISongStreamingOptions streamingOptions, SongStructure songStructure,
        SongStreamVersion currentStreamType, PromiseToken token, bool shouldCount)
    {
        if (token.IsCanceled)
            return Promise<ITransportControl>.Rejected(AudioLoadException.ByCaller());
        var player = _audioPlayer ?? throw new InvalidOperationException("The music engine has not begun.");
        PendingLoad<ITransportControl> load = new(token);
        AudioSession session = new(songMusicAttributes, streamingOptions, songStructure, player, currentStreamType,
            shouldCount);
        session.LoadStream(session.CurrentStream, token).Then(() => load.Promise.TryResolve(session)).Catch(error =>
        {
            if (error is not AudioLoadException { Canceled: true })
                Log.Error(error.ToString());
            load.Promise.TryReject(error);
            session.Cleanup();
        });
        return load.Promise;
    }

    /// <summary>Loads a song, whose bars are in <paramref name="content"/>.</summary>
    public Promise<ITransportControl> MusicForContent(
        ISong song, ISongMusicAttributes songMusicAttributes, ISongStreamingOptions streamingOptions,
        IMusicEngineContent content, SongStreamVersion currentStreamType, PromiseToken token, bool shouldCount) =>
        MusicForContent(
            songMusicAttributes, streamingOptions, content.SongStructure, currentStreamType, token, shouldCount);

    /// <summary>Closes a song, so that the player is free for the next.</summary>
    public void ReleaseTransport(ITransport? transport) => (transport as AudioSession)?.Cleanup();
}
