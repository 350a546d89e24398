/*
 * Generates a short film with sound and subtitles in memory and plays it with a player, a seek bar
 * and two buttons. Serve replaces the stage's web access, so it must run before the address is
 * opened; Film and Subtitles make the bytes it returns. The player's events choose the subtitles
 * and update their label, while Follower moves the slider along with the time and the slider seeks
 * when it is changed.
 */
using SkiaSharp;
using static Gallery.Parts;

namespace Gallery;

/// <summary>A video of a ball that sounds when it hits the ground, with subtitles, a seek bar and two speeds.</summary>
public static class VideoScene
{
    public const string Address = "https://gallery.example/ball.avi";
    private const int Seconds = 8;
    private const int Pace = 25;

    public static SceneObject Build()
    {
        var player = new MediaPlayer { Screen = new VideoImage() };
        var told = new TextLabel { Style = Theme.Text("Body 1"), Colour = Theme.Colour("text-primary") };
        var filled = new RectNode { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        var slider = new Slider { FillRect = filled, Max = Seconds, Changed = { v => player.Seek(v) } };
        player.EventRaised.Add(e =>
        {
            if (e == MediaEvent.ReadyToPlay)
                player.ActiveSubtitles = player.SubtitleTracks[0];
            // Other events keep the text that is already shown.
            told.Text = e == MediaEvent.SubtitleChanged ? player.Subtitle : told.Text;
        });
        return new SceneObject("Video")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            player, new Follower { Player = player, Slider = slider },
            Text("Video", "Heading 2", 20, 24),
            new SceneObject("Screen") { At(20, 80, 372, 210), player.Screen },
            new SceneObject("Told") { At(20, 300, 372, 30), told },
            new SceneObject("Place")
            {
                At(20, 340, 372, 12), new RoundedImage { Radius = 6, Colour = Theme.Colour("bar-track") }, slider,
                new SceneObject("Filled") { filled, new RoundedImage { Radius = 6, Colour = Theme.Colour("accent1") } },
            },
            Button("Play and pause", 380, () => Switch(player)),
            Button("Half and whole speed", 444, () => player.Rate = player.Rate < 1 ? 1 : 0.5f),
        };
    }

    /// <summary>Provides the video for its address.</summary>
    public static void Serve() => Stage.Running.OpenWebMedia = address =>
        Task.Run<Stream>(() => new MemoryStream(address == Address ? Film() : Subtitles()));

    private static void Switch(MediaPlayer player)
    {
        // While nothing can be played, a press serves and opens the film and starts it; later
        // presses switch between pause and play.
        if (!player.CanPlay)
        {
            Serve();
            player.Open(Address, plays: true);
        }
        else if (player.IsPlaying)
        {
            player.Pause();
        }
        else
        {
            player.Play();
        }
    }

    private static byte[] Film()
    {
        var sound = new short[Seconds * Mixer.Rate];
        // A sine with a period of about 100 samples (2π / 0.0627). The remainder restarts the
        // decay at every full second, when the ball lands, and after 3000 samples the volume is
        // down to about 37%.
        for (var i = 0; i < sound.Length; i++)
            sound[i] = (short)(12000 * Math.Sin(i * 0.0627) * Math.Exp(-(i % Mixer.Rate) / 3000.0));
        // 8 seconds at 25 frames each make 200 pictures.
        return AviFile.Create(
            [.. Enumerable.Range(0, Seconds * Pace).Select(i => Picture((float)i / Pace))], Pace, sound);
    }

    /// <summary>Draws a frame. The ball hits the ground at every full second.</summary>
    private static byte[] Picture(float second)
    {
        using SKBitmap bitmap = new(320, 180);
        using SKCanvas canvas = new(bitmap);
        using SKPaint paint = new() { Color = SKColors.Orange, IsAntialias = true };
        canvas.Clear(SKColors.DarkSlateBlue);
        var way = second % 1;
        // The height is a parabola: at way 0 the centre is at 160, at 0.5 it is at 160 - 480 *
        // 0.25 = 40. Across, it goes from 20 towards 300.
        canvas.DrawCircle(20 + second * 280 / Seconds, 160 - 480 * way * (1 - way), 16, paint);
        using var data = bitmap.Encode(SKEncodedImageFormat.Jpeg, 85);
        return data.ToArray();
    }

    /// <summary>
    /// Serve returns these for any address but the film's. The times have one digit for the second,
    /// so Seconds must not exceed 10.
    /// </summary>
    private static byte[] Subtitles() => [.. Enumerable.Range(0, Seconds).SelectMany(i =>
        System.Text.Encoding.UTF8.GetBytes($"{i + 1}\n00:00:0{i},000 --> 00:00:0{i},500\nBounce {i + 1}\n\n"))];

    private sealed class Follower : Behaviour
    {
        public MediaPlayer? Player { get; set; }

        public Slider? Slider { get; set; }

        /// <summary>
        /// Sets the value without Changed, which would otherwise seek the player to the time it has
        /// just reported.
        /// </summary>
        protected override void UpdateStep() => Slider?.SetWithoutEvent((float)(Player?.Time ?? 0));
    }
}
