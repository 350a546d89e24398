using ContentBuilder.Documents;
using ContentBuilder.Playing;

namespace ContentBuilder.Tests;

public sealed class LoudnessTests
{
    private static readonly SongBook Book = new(Path.Combine(AppContext.BaseDirectory, "content"));

    public static TheoryData<int> Songs => [.. Book.Scores.Select(static score => score.Id)];

    /// Whoever goes from song to song never reaches for the volume, and can always follow the tune.
    [Theory, MemberData(nameof(Songs))]
    public void A_song_is_as_loud_as_all_others_and_its_tune_stands_out(int id)
    {
        var band = Book.BandFor(Book.Scores.Single(score => score.Id == id), 1);
        var recording = Rendered.Recording($"songs/{id}/BandFull-100.ogg");
        Assert.InRange(Loudness.Of(recording), -16.5, -15.5);
        Assert.InRange(recording.Max(static channel => channel.Max(Math.Abs)), 0.3, 0.9);
        Assert.All(band.VoiceAboveOthers, static decibels => Assert.InRange(decibels, 0, 8));
    }
}
