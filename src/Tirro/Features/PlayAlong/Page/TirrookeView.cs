/*
 * Loads the song that a URL names and publishes it, joined with the learner's stored data, as the
 * model of the page. Opened keeps the URL, and LoadUrl starts LoadSongAsync at once or when the
 * page is enabled. LoadSong gathers the parts, and ResetContent swaps them into the page model and
 * frees the recording that was there before. One token stands for the current load; a new load,
 * disabling the page or leaving it during loading cancels it, and a load must check its token
 * before it publishes.
 */
using Modules.Audio;
using Modules.Content.Music;
using Modules.Init;
using Orvo.Core.Extensions.Promise;
using Orvo.Music.Strum;
using Orvo.Remoting.Analytics;
using Tirro.Model;
using Tirro.Shell;

namespace Tirro.PlayAlong;

using Orvo.Core;

/// <summary>The view of the play-along page: loads the song in the page's URL, and provides the model that the page
/// shows. "Tirrooke" is short for Tirro's karaoke.</summary>
internal sealed class TirrookeView : TirrookeViewLink.SceneView, IPageOpened
{
    /// <summary>The artist whose songs begin without a count-in, in lower case. Their recordings contain one.</summary>
    private const string OwnArtist = "tirro lessons";

    /// <summary>
    /// Only ResetContent writes it, so that the published song and the owned recording change
    /// together.
    /// </summary>
    private readonly MutableObservable<TirrookePlayerData> _pageModel = new(new());
    /// <summary>
    /// The recording of the published song, owned by this view: ResetContent cleans it up before
    /// another takes its place. CountPlay compares it to tell one recording from the next.
    /// </summary>
    private ITransport? _transport;

    /// <summary>The recording that was last counted as played.</summary>
    private ITransport? _lastCountedTransport;
    private PromiseToken? _loadingToken;
    /// <summary>
    /// It outlasts disabling, so EnableStep can load the same song again.
    /// </summary>
    private Url? _openedUrl;

    private TirrookeViewContent? TirrookeContent => ContentViewObject?.Get<TirrookeViewContent>();

    /// <summary>Leaves the song. In a playlist, the learner leaves all its songs at once.</summary>
    public static void OnExitPressed()
    {
        // An empty playlist parameter counts as no playlist. Without a previous URL there is
        // nothing to go back to, so the first branch covers that too.
        if (RouterSingleton.PreviousUrl is null
            || Url.Parse(RouterSingleton.CurrentUrl).GetQueryFirstParameter("playlist") is { Length: > 0 })
        {
            EndScreenButtons.RemoveSongsFromHistory();
        }
        else
        {
            RouterSingleton.GoBack();
        }
    }

    /// <summary>Loads the song in the URL now, or when the page is enabled.</summary>
    public void Opened(Url url)
    {
        _openedUrl = url;
        if (ActiveAndEnabled)
            LoadUrl(url);
    }

    /// <summary>Loads a song, and cancels one that is still loading.</summary>
    public void LoadUrl(Url url)
    {
        // The older load holds its own reference to this token. It still sees the cancellation
        // after the field has been given a new one.
        _loadingToken?.Cancel();
        _loadingToken = new();
        LoadSongAsync(url, _loadingToken).LogErrors();
    }

    /// <summary>Pauses the song when headphones are unplugged.</summary>
    private void OnDeviceUnplugged() => TirrookeContent?.States.Interrupt();

    private void OnAudioRouteChange(Routing routing) =>
        Swap(view => view with { TirrookeData = view.TirrookeData with { route = routing } });

    /// <summary>Joins the learner's data with the open song. Changes by the page are saved in the learner's
    /// data.</summary>
    public override IMutableObservable<TirrookeViewModel> CreateViewModel() => CoreModelLocator.CoreModel
        .CursorGetSet(
            static root =>
                (root.MySongs, root.TirrookeData, root.ChordHistory, root.InstrumentDefinitionData.UkuleleTuning),
            static (root, page) => root with
            {
                MySongs = page.MySongs,
                TirrookeData = page.TirrookeData,
                ChordHistory = page.ChordHistory,
                InstrumentDefinitionData = root.InstrumentDefinitionData with { UkuleleTuning = page.UkuleleTuning },
            })
        .ZipWith(
            (IObservable<TirrookePlayerData>)_pageModel,
            static (page, song) => new TirrookeViewModel(
                page.MySongs, page.TirrookeData, page.UkuleleTuning, page.ChordHistory, song),
            static view => (view.MySongs, view.TirrookeData, view.ChordHistoryData, view.UkuleleTuning));

    protected override void WakeStep()
    {
        base.WakeStep();
        SceneData.OnPlay.AddListener(CountPlay);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        if (AudioRouting.Instance is { } routes)
        {
            SubscribeUntilDisable(routes.OnRoutingChanged, OnAudioRouteChange);
            SubscribeUntilDisable(routes.OnDeviceUnplugged, OnDeviceUnplugged);
            // Stores the route that is in force already, without waiting for a change.
            OnAudioRouteChange(routes.CurrentRouting);
        }

        if (PopupManager.Instance is { } popups)
            SubscribeUntilDisable(popups.OnPageLeft, CancelLoading);
        if (TirroLogic.Instance is { } logic)
            SubscribeUntilDisable(logic.LoginOnAnotherDevice, () => TirrookeContent?.States.Interrupt());

        // DisableStep has emptied the model and freed the recording, so a page that is enabled
        // again has to load its song anew.
        if (_openedUrl is { } url)
            LoadUrl(url);
    }

    protected override void DisableStep()
    {
        // Comes before the reset, so that a load still under way can't publish its song on a
        // disabled page.
        _loadingToken?.Cancel();
        base.DisableStep();
        ResetContent(new());
    }

    /// <summary>Cancels a song that is still loading, since it would ask for the microphone after the learner has
    /// left.</summary>
    private void CancelLoading()
    {
        // Matches only if the content view exists and has no song. A song that is already open
        // keeps its recording.
        if (TirrookeContent is { Content: null })
        {
            _loadingToken?.Cancel();
            ResetContent(new());
        }
    }

    /// <summary>Counts that the song was played. Continuing after a pause doesn't count again.</summary>
    private void CountPlay(string song)
    {
        Swap(view => view with { MySongs = view.MySongs.PushRecentlyPlayed(song) });
        // Compares recordings, not ids: the same song with another recording counts again, while
        // starting this one a second time only updates the recently played list above.
        if (_lastCountedTransport == _transport)
            return;
        _lastCountedTransport = _transport;
        SceneData.SongPlayStats.CountSongPlay(song).LogErrors();
    }

    /// <summary>Sets the open song, and frees the previous recording.</summary>
    private void ResetContent(TirrookePlayerData song)
    {
        // Passing the recording that is already held leaves it running. An empty song has a null
        // transport, so it always frees what was held.
        if (_transport != song.Content?.Transport)
            (_transport as AudioSession)?.Cleanup();
        _transport = song.Content?.Transport;
        _pageModel.Swap(_ => song);
    }

    private async Task LoadSongAsync(Url url, PromiseToken token)
    {
        // Frees the old recording and empties the page before the first await, so the previous
        // song doesn't stay open while this one loads.
        ResetContent(new());
        SceneData.SongInfo.HideSongInfo();
        TirrookeContent?.OnContentLoadingBegin();
        var id = url.GetQueryFirstParameter("id") ?? "";
        try
        {
            var (song, information) = await LoadSong(id, url.GetQueryFirstParameter("playlist"), token);
            // The load may have been cancelled during the await. Its recording was never handed to
            // ResetContent, so it has to be freed here. The exception then ends in the first
            // handler below, whose condition holds.
            if (token.IsCanceled)
            {
                (song.Content?.Transport as AudioSession)?.Cleanup();
                throw new OperationCanceledException("Token cancelled");
            }

            // Stored before the song is published, so that the id, names and chords in the
            // learner's data already match when the page model changes.
            Swap(view => view with
            {
                TirrookeData = view.TirrookeData with
                {
                    currentSongId = id,
                    songInformation = information,
                    chordList = song.ChordList ?? [],
                },
            });
            var songUrl = GetFullUrl(id, url);
            // A suspended checkpoint wins. Without one, the song begins at measure 0 and 100 per
            // cent tempo, and the URL decides whether it starts by itself.
            var checkpoint = SuspendedActivity.Resume<SongCheckpoint>(songUrl)
                ?? SongCheckpoint.Start with { StartsPlaying = ActivityUrl.Parse(songUrl).StartsPlaying };
            ResetContent(song with { SongUrl = songUrl, Checkpoint = checkpoint });
        }
        catch (Exception error) when (token.IsCanceled)
        {
            // This handler stands first, so any error of a cancelled load is only logged and
            // doesn't disturb a newer load with a message.
            Log.Message($"The song {id} is no longer wanted: {error.Message}");
        }
        catch (KeyNotFoundException error)
        {
            Log.Warning($"The catalogue lacks the song {id}, or a part of it: {error.Message}");
            TirrookeContent?.ShowErrorMessage("This song isn't offered any more.");
        }
        catch (Exception error)
        {
            Log.Error($"Karaoke loading exception, song id: {id}: {error}");
            // The retry goes through LoadUrl, and so gets a fresh token.
            TirrookeContent?.OnContentLoadingFailure(() => LoadUrl(url));
        }
    }

    /// <summary>Returns the URL that opens the song again in its playlist or lesson.</summary>
    private static string GetFullUrl(string songId, Url opened)
    {
        var url = opened with { Path = ActivityUrl.GetPlayerUrl(songId) };
        // The path is built from the id, so the query needn't repeat it. Other parameters, such as
        // the playlist, stay.
        url.RemoveQueryParameter("id");
        // The parameter only says that a link was followed.
        url.RemoveQueryParameter("type");
        return url.ToString();
    }

    /// <summary>
    /// Only gathers the parts and returns them; publishing and freeing are left to the caller,
    /// which checks the token once more. A missing part shows up as an exception.
    /// </summary>
    private async Task<(TirrookePlayerData Song, SongInformation Information)> LoadSong(
        string id, string? playlistId, PromiseToken token)
    {
        var measurement = Analytics.Performance("load_song_content");
        var configuration = await ServiceManager.DependOn<IContentConfiguration>(typeof(TirrookeView));
        // Read once, so that the fingering and the strumming use the same tuning even if the
        // learner changes it during the awaits.
        var tuning = Value.UkuleleTuning;
        var fingering = await configuration.ReadChords(tuning);
        var music = await ServiceManager.DependOn<IMusicContentService>(typeof(TirrookeView));
        var song = music.SongForId(id);
        var attributes = music.MusicAttributesForSong(song);
        var streams = music.StreamingOptionsForSong(song);
        var playlist = SongPlaylist.Of(playlistId, Value.MySongs, music);
        var position = playlist.DescribePosition(song, attributes.Chords);
        // After the awaits above, a newer load may own the loading screen, and a cancelled one
        // mustn't write its position there.
        if (position is { } knownPosition && !token.IsCanceled)
            SceneData.SongInfo.SetSongInfo(knownPosition);
        // The fallback below takes the first stream, so there has to be one.
        if (streams.Streams.Count == 0)
            throw new InvalidOperationException("No streams available for song " + id);
        var preferredVersion = Value.TirrookeData.StreamVersioPreference;
        // With a preference for Metronome and the streams BandFull and PracticeFull, BandFull is
        // played. The stored preference stays as it is.
        var version = streams.Streams.Any(stream => stream.SongStreamVersion == preferredVersion)
            ? preferredVersion : streams.Streams[0].SongStreamVersion;
        var structure = await music.GetSongStructure(song);
        var engine = await ServiceManager.DependOn<MusicEngine>(typeof(TirrookeView));
        // The last argument is false just for the artist whose recordings bring their own
        // count-in. The name is lowered first, since the constant is in lower case.
        var transport = await engine.MusicForContent(
            attributes, streams, structure, version, token, song.Artist.ToLowerInvariant() != OwnArtist);
        measurement.Realtime(new()
        {
            ["content_type"] = "song_metadata",
            ["content_id"] = id,
            ["stream"] = $"{version}",
        });
        var patterns = await ServiceManager.DependOn<IStrummingProvider>(typeof(TirrookeView));
        SongStructureProvider structureProvider = new(structure, attributes.TimeSignature);
        KaraokeContent content = new(
            id, structureProvider.Sections, transport, attributes.Tempo, attributes.TimeSignature);
        return (
            new(content, fingering, streams, attributes.Chords)
            {
                Strumming = new(
                    attributes, patterns.StrummingForId(attributes.Strum ?? ""), tuning,
                    CoreModelLocator.CoreModel.Value.ProfileData.IsLeftHanded),
                Playlist = playlist, PositionInPlaylist = position,
            },
            new(song.Artist, song.Title));
    }
}
