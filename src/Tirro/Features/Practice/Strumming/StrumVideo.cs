using Orvo.Music.Instrument;
using Orvo.Music.Strum;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The video of a strumming pattern, which can be played in any tempo.</summary>
internal sealed class StrumVideo
{
    private const float FilmedBpm = 80;

    private readonly MediaPlayer _player = new() { Screen = new(), IsLooping = true, Volume = 0 };

    /// <summary>What is visible until the video has its first picture. Behind a picture it would show as a dark line
    /// round the edge.</summary>
    private readonly RoundedImage _placeholder = new()
    {
        Radius = Cards.Radius, Colour = Theme.Colour("diagram-dark"),
    };

    /// <summary>The path of the open video; empty if there is none.</summary>
    private string _path = "";

    public StrumVideo()
    {
        Object = new("Video", active: false)
        {
            Anchored.Middle(372, 279), new FillScaled(), _player, new Mask { Radius = Cards.Radius },
            _placeholder,
            new SceneObject("Screen") { _player.Screen },
        };
        _player.EventRaised.AddListener(kind =>
        {
            if (kind == MediaEvent.LoadFailed)
                NotFound.Raise();
            else if (kind == MediaEvent.ReadyToPlay)
                Loaded.Raise();
            else if (kind == MediaEvent.FirstPictureShown)
                _placeholder.Enabled = false;
        });
    }

    public SceneObject Object { get; }

    /// <summary>The position in the video, in beats.</summary>
    public double Beat => _player.Time * FilmedBpm / 60;

    public SceneEvent NotFound { get; } = [];

    /// <summary>Raised when the video has loaded, possibly while the pattern plays.</summary>
    public SceneEvent Loaded { get; } = [];

    /// <summary>Opens the video of a pattern. It returns false if there is none, or if the tuning isn't the G, C, E and
    /// A of the videos.</summary>
    public bool Open(string strumId)
    {
        var path = $"videos/{strumId}.avi";
        var tuning = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;
        if (tuning is not (TuningType.Standard or TuningType.LowG)
            || !File.Exists(Path.Combine(Folders.Packaged, path)))
        {
            _path = "";
            _player.Close();
            return false;
        }

        if (path != _path)
        {
            _path = path;
            _placeholder.Enabled = true;
            _player.Open(path);
        }

        return true;
    }

    /// <summary>Plays the video from a beat of the pattern.</summary>
    public void Play(float tempo, double beat, IStrummingPattern pattern)
    {
        _player.Rate = tempo / FilmedBpm;
        _player.Seek(beat % pattern.Duration * 60 / FilmedBpm);
        _player.Play();
    }

    public void Pause() => _player.Pause();
}
