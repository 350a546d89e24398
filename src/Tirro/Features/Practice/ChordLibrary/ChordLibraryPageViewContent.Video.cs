/*
 * Switches the card between the diagram and the video of a chord, and passes on the video's events
 * together with the selected chord. ShowState only stores the state and refreshes; the refresh
 * ends in ShowVideo, which adjusts what Draw has set before.
 */
using Modules.Audio.Tuner;
using Orvo.Remoting.Storage;
using Orvo.UI.Visual;
using Tirro.Model;

namespace Tirro.Practice;

/// A chord as a diagram, or as a video of somebody who plays it.
public sealed partial class ChordLibraryPageViewContent
{
    private ChordLibraryState _libraryState;
    private ChordInfo _openVideo;

    /// Chooses between the two; there only if there are videos.
    public required MultiToggle States { get; init; }

    public void ShowState(ChordLibraryState state)
    {
        _libraryState = state;
        RefreshChordView();
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        States.Object.Active = SceneData.HasVideos;
        Card.Video.Controls.OnVideoEventReceived.AddListener(TellOfVideo);
    }

    private void TellOfVideo(MediaEvent kind)
    {
        var chord = SelectedChord.Value;
        SceneData.OnVideoEventReceived.Raise(new("", ChordLibraryPage.Address + chord, chord), kind);
    }

    /// <summary>
    /// A tuning without videos gives the default, which ShowVideo treats like a chord without a
    /// video.
    /// </summary>
    private ChordInfo FindVideo(string chord) =>
        CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning switch
        {
            TuningType.Standard => SceneData.ChordDatabase.GetChordInfo(chord),
            TuningType.Baritone => SceneData.ChordDatabaseBaritone.GetChordInfo(chord),
            _ => default,
        };

    /// What plays already goes on.
    private void ShowVideo(string chord)
    {
        var isVideo = _libraryState == ChordLibraryState.Video;
        var video = isVideo ? FindVideo(chord) : default;
        var hasVideo = !string.IsNullOrEmpty(video.videoUrl);
        Card.Diagram.Active = !isVideo;
        // These can only be hidden here: in the diagram state they keep what Draw decided for the
        // chord.
        Card.Hear.Active &= !isVideo;
        Card.Rotate.Active &= !isVideo;
        Card.NoChord.Active &= !isVideo;
        Card.NoVideo.Active = isVideo && !hasVideo;
        Card.Video.Object.Active = hasVideo;
        // Refreshes also come from a changed favourite or a turned screen, and these must not
        // start the video again.
        if (video == _openVideo)
            return;
        _openVideo = video;
        if (hasVideo)
            Card.Video.Show(video, SceneData.PlayVideoByDefault);
        else
            Card.Video.Controls.Close();
    }
}
