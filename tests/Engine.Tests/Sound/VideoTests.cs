/*
 * Plays small AVI files built in memory and checks that pictures, subtitles and the player's clock
 * agree, that repeated pictures are decoded once and that damaged files fail in the expected way.
 * The constructor serves the video and its subtitles from fixed addresses and shows the player
 * beside a square screen. Pictures are plain colours, so a single pixel tells which one is on
 * display.
 */
using SkiaSharp;

namespace Engine.Tests;

public sealed class VideoTests : StageTest
{
    /// <summary>
    /// The middle entry has neither a valid number nor a valid end time. It has to be skipped
    /// without losing the entry after it.
    /// </summary>
    private const string Subtitles = """
        1
        00:00:00,500 --> 00:00:01,000
        Left hand first,
        then the right.

        not a number
        00:00:01,500 --> nonsense
        Nobody reads this.

        3
        00:00:01,500 --> 00:00:02,000
        Now both.
        """;

    /// <summary>
    /// Four pictures at two per second, with two seconds of silence as sound.
    /// </summary>
    private static readonly byte[] File =
        AviFile.Create(
            [Plain(SKColors.Red), Plain(SKColors.Lime), Plain(SKColors.Blue), Plain(SKColors.Black)], 2,
            new short[2 * Mixer.Rate]);

    private readonly MediaPlayer _player = new() { Screen = new() };
    private readonly List<MediaEvent> _events = [];

    public VideoTests()
    {
        _player.EventRaised.AddListener(_events.Add);
        // The player finds the subtitles by itself: it swaps the extension of the video's address
        // and keeps the query.
        Host.Stage.OpenWebMedia = address => Task.FromResult<Stream>(new MemoryStream(address switch
        {
            "https://lessons.example/one.avi?v=2" => File,
            "https://lessons.example/one.srt?v=2" => System.Text.Encoding.UTF8.GetBytes(Subtitles),
            _ => throw new IOException("Missing."),
        }));
        Show(new SceneObject("Player") { _player }, new SceneObject("Screen") { At(0, 0, 100, 100), _player.Screen! });
    }

    [Fact]
    public void PicturesAndSubtitlesStayInSync()
    {
        _player.Open("https://lessons.example/one.avi?v=2");
        Host.WaitUntil(() => _events.Contains(MediaEvent.FirstPictureShown));
        Assert.Equal(2, _player.Duration);
        _player.ActiveSubtitles = Assert.Single(_player.SubtitleTracks);
        _player.Play();
        List<(int, string)> shown = [];
        // Two seconds take about 120 steps. The limit of 150 ends the loop if playback never does.
        for (var i = 0; i < 150 && _player.IsPlaying; i++)
        {
            Host.Step();
            // The video is twice as wide as high, and centred in its square.
            Assert.Equal((Colour32)Colour.White, Host.ReadPixel(50, 20));
            var colour = Host.ReadPixel(50, 50);
            // JPEG doesn't keep colours exactly, hence the threshold. Black passes none of the
            // tests and becomes picture 3.
            var picture = colour.R > 200 ? 0 : colour.G > 200 ? 1 : colour.B > 200 ? 2 : 3;
            // Records a pair only when it differs from the last, so the list shows the order of
            // changes and not their length.
            if (shown.Count == 0 || shown[^1] != (picture, _player.Subtitle))
                shown.Add((picture, _player.Subtitle));
            // Picture n belongs to the time from n / 2 to (n + 1) / 2, with 0.02 seconds of
            // leeway. Picture 1 may show from 0.48 to 1.02.
            Assert.InRange(_player.Time, picture / 2.0 - 0.02, picture / 2.0 + 0.52);
        }

        // The last subtitle ends together with the video at 2 seconds, which gives picture 3 a
        // second entry without text.
        Assert.Equal([(0, ""), (1, "Left hand first,\nthen the right."), (2, ""), (3, "Now both."), (3, "")], shown);
        Assert.Equal(2, _player.Time);
        Assert.Equal(
            [
                MediaEvent.ReadyToPlay, MediaEvent.FirstPictureShown, MediaEvent.Started, MediaEvent.SubtitleChanged,
                MediaEvent.SubtitleChanged, MediaEvent.SubtitleChanged, MediaEvent.SubtitleChanged, MediaEvent.Finished,
            ],
            _events);
        _player.Close();
        Host.Step();
        Assert.Equal((Colour32)Colour.White, Host.ReadPixel(50, 50));
    }

    [Fact]
    public void DecodesARepeatedPictureOnce()
    {
        // An empty picture repeats the one before it, so the four entries should yield two
        // textures, one red and one blue.
        var file = AviFile.Create([Plain(SKColors.Red), [], [], Plain(SKColors.Blue)], 4, new short[Mixer.Rate]);
        Host.Stage.OpenWebMedia = _ => Task.FromResult<Stream>(new MemoryStream(file));
        _player.Open("https://lessons.example/still.avi", plays: true);
        HashSet<Texture?> shown = [];
        Host.WaitUntil(() => _player.IsPlaying);
        while (_player.IsPlaying)
        {
            shown.Add(_player.Screen!.Picture);
            Host.Step();
        }

        // The screen may have had no picture yet when the loop began.
        shown.Remove(null);
        Assert.Equal(2, shown.Count);
    }

    [Fact]
    public void HandlesDamagedVideos()
    {
        // The fixed seed makes a failure repeatable.
        Random random = new(3);
        for (var i = 0; i < 300; i++)
        {
            // Cuts and changes spare the first 12 bytes, so the file is still recognised as AVI
            // and the damage reaches the parser behind that check. Decoding may succeed or throw
            // InvalidDataException; another exception fails the test.
            var file = File[..random.Next(12, File.Length)];
            for (var k = 0; k < 5; k++)
                file[random.Next(12, Math.Min(file.Length, 400))] = (byte)random.Next(256);
            try
            {
                SoundClip.Decode(file);
            }
            catch (InvalidDataException)
            {
                // The response that callers expect.
            }
        }
    }

    /// <summary>
    /// Returns a JPEG of 32 by 16 pixels, the form in which AviFile.Create takes its pictures.
    /// </summary>
    private static byte[] Plain(SKColor colour)
    {
        using SKBitmap bitmap = new(32, 16);
        bitmap.Erase(colour);
        using var data = bitmap.Encode(SKEncodedImageFormat.Jpeg, 95);
        return data.ToArray();
    }
}
