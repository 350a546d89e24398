using ContentBuilder.Documents;
using ContentBuilder.Playing;
using ContentBuilder.Videos;

namespace ContentBuilder;

/// Records songs at their own tempo and tells how they sound, for whoever works on them.
internal static class Trial
{
    private const string Full = "BandFull", WithoutVoice = "BandNoVocals", Practice = "PracticeFull";

    public static int Run(SongBook songs, string folder, string[] ids)
    {
        Directory.CreateDirectory(folder);
        Console.WriteLine(
            "song   s | LUFS full, band, practice | peak | voice above band | low, middle, high | strums off by");
        foreach (var score in songs.Scores.Where(score => ids.Length == 0 || ids.Contains($"{score.Id}")))
        {
            var band = songs.BandFor(score, 1);
            var sounds = new[] { Full, WithoutVoice, Practice }.Select(type => (Type: type, Sound: band.Play(type)))
                .ToArray();
            foreach (var (type, sound) in sounds)
                File.WriteAllBytes(Path.Combine(folder, $"{score.Id}-{type}.ogg"), Vorbis.File(sound));
            var loudness = sounds.Select(static sound => Loudness.Of(sound.Sound)).ToArray();
            var peak = sounds.Max(static sound => sound.Sound.Max(static channel => channel.Max(Math.Abs)));
            var (low, middle, high) = Figures.Spectrum(sounds[0].Sound[0]);
            var voice = band.VoiceAboveOthers.ToArray();
            var off = Figures.StrumsOff(band);
            Console.WriteLine(
                $"{score.Id} {score.End,4:0} | {loudness[0]:0.0}, {loudness[1]:0.0}, {loudness[2]:0.0} | {peak:0.00} | "
                + $"{voice.Average():0.0} dB, at least {voice.Min():0.0} dB | {low:0} %, {middle:0} %, {high:0} % | "
                + $"{off.Average(Math.Abs) * 1000:0.0} ms, at most {off.Max(Math.Abs) * 1000:0.0} ms");
        }

        return 0;
    }

    /// Shows what every line of a video looks like, and writes those that are named.
    public static int Film(string content, string folder, string[] ids)
    {
        Directory.CreateDirectory(folder);
        Studio studio = new(content);
        foreach (var script in studio.Scripts.Where(script => ids.Length == 0 || ids.Contains(script.Id)))
        {
            var take = studio.Film(script);
            Console.WriteLine($"{script.Id} {take.Pictures.Count / (double)Videos.Film.Pace:0} s, "
                + $"{take.Pictures.Distinct().Count()} pictures");
            if (take.Captions.Count > 0)
                File.WriteAllBytes(Path.Combine(folder, $"{script.Id}.jpg"), studio.Cinema.Overview(take));
            if (ids.Length == 0)
                continue;
            File.WriteAllBytes(Path.Combine(folder, $"{script.Id}.avi"), studio.Cinema.Video(take));
            File.WriteAllBytes(Path.Combine(folder, $"{script.Id}.srt"), Cinema.Subtitles(take));
        }

        return 0;
    }
}
