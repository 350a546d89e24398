using System.Text.RegularExpressions;
using ContentBuilder.Chords;
using ContentBuilder.Course;
using ContentBuilder.Ears;
using Tirro.EarTraining;

namespace ContentBuilder.Tests;

/// <summary>The packaged course of ear training.</summary>
public sealed class EarTests
{
    private const string Course = "pages/ears/course.json";

    /// <summary>The middle of a note, where no other one sounds.</summary>
    private const int Start = 6000, Window = 5000;

    /// <summary>The amplitude of −50 dB.</summary>
    private const double Inaudible = 0.00316;

    private static readonly Dictionary<string, string> Documents =
        CourseWriter.Documents.ToDictionary(static document => document.Path, static document => document.Text);

    private static readonly IReadOnlyList<KeyValuePair<string, JsonNode>> Topics =
        JsonNode.Parse(Documents[Course]).Members;

    private static readonly Dictionary<(float, float, float), double> Pitches = [];

    static EarTests()
    {
        foreach (var recording in Recordings.All)
            recording.Bank.SlicesClip = new(Rendered.Sound($"ears/{recording.Bank.Name}"), 1, Track.Rate);
        foreach (var recording in Recordings.All)
            recording.Bank.InitAudioData();
    }

    [Fact]
    public void CreatesTheSameCourseEachTime() =>
        Assert.Equal(Documents[Course], CourseWriter.Documents.First(static document => document.Path == Course).Text);

    [Fact]
    public void EveryTopicHasTheExpectedNumberOfCards() => Assert.Equal(
        [32, 50, 130, 6, 70, 15, 120, 220, 15, 15, 15, 100, 15, 40, 60, 520],
        Topics.Select(static topic => topic.Value["Challenges"].Count));

    /// <summary>The stored answer can be determined by the melody alone.</summary>
    [Fact]
    public void TheDirectionOfAMelodyMatchesItsAnswer()
    {
        foreach (var (id, card) in Topics.Take(2).SelectMany(static topic => topic.Value["Challenges"].Members))
        {
            var notes = NotesOf(card);
            var answer = card["CorrectAnswer"].Items.Select(static part => part.AsText).ToArray();
            var directions = notes.Chunk(notes.Length / answer.Length).Select(figure => (figure[^1] - figure[0]) switch
            {
                > 0.5 => answer[0] is "Higher" or "Lower" or "Equal" ? "Higher" : "Up",
                < -0.5 => answer[0] is "Higher" or "Lower" or "Equal" ? "Lower" : "Down",
                _ => "Equal",
            });
            Assert.Equal(answer, directions);
        }
    }

    /// <summary>With V the melody goes up, and with I down. In the fifth topic it is the other way round.</summary>
    [Fact]
    public void TheFinalChordOfAMelodyMatchesItsAnswer()
    {
        foreach (var (id, card) in new[] { 2, 4 }.SelectMany(static i => Topics[i].Value["Challenges"].Members))
        {
            var isQuiz = card["Type"].AsText == "Quiz";
            var isTurned = isQuiz && id.StartsWith("upside_down", StringComparison.Ordinal);
            var figures = NotesOf(card).Chunk(isQuiz ? 3 : 4).ToArray();
            var chords = (isQuiz ? figures[^1..] : figures)
                .Select(figure => figure[^1] > figure[0] != isTurned ? "V" : "I");
            Assert.Equal(
                card["CorrectAnswer"].Items.Select(static part => part.AsText.Replace("Ends on ", "").Split(' ')[0]),
                chords);
        }
    }

    /// <summary>If an answer names chords, the piano and the ukulele play them, and the bass plays their
    /// roots.</summary>
    [Fact]
    public void TheChordsOfTheBandMatchTheAnswer()
    {
        var checkedCards = 0;
        foreach (var (id, card) in Topics.SelectMany(static topic => topic.Value["Challenges"].Members))
        {
            // Takes the chord from "G" and "ii (Dm)", but not from "Up".
            var answer = card["CorrectAnswer"].Items.Select(
                static part => Regex.Match(part.AsText, @"(?<=^|\()[A-G][#b]?m?(?=\)?$)").Value).ToArray();
            if (answer.Contains(""))
                continue;
            var layers = card["Prompt"].Items.ToDictionary(
                static layer => layer["Sampler"].AsText,
                static layer => layer["Sequence"].Items.Select(static slice => slice.AsText.Split('_')).ToArray());
            var piano = layers["piano"].Select(static slice => (int.Parse(slice[2]), slice[0] == "minor")).ToArray();
            Assert.Equal(piano, layers["ukulele"].Select(static slice => (int.Parse(slice[2]), slice[0] == "minor")));
            Assert.Equal(
                piano.Select(static chord => chord.Item1),
                layers["bass"].Select(static slice => int.Parse(slice[1]) % 12));
            var hidden = card["VisualPrompt"].Items.Select(static part => part.AsText).ToList().IndexOf("?");
            var asked = card["Type"].AsText == "Sequence"
                ? piano.Where((_, i) => i % (piano.Length / answer.Length) == 0)
                : [piano[hidden < 0 ? ^1 : hidden]];
            Assert.Equal(answer.Select(static chord => (ChordName.Parse(chord).Pitch, chord.EndsWith('m'))), asked);
            checkedCards++;
        }

        Assert.True(checkedCards > 1000);
    }

    /// <summary>In the last topic, the learner sees the first chord, the last one, or both.</summary>
    [Fact]
    public void TheHintNamesAVisibleChord() => Assert.All(
        Topics[^1].Value["Challenges"].Members.Select(static member => member.Value),
        static card => Assert.Contains(
            card["VisualPrompt"].Items.First().AsText == "?" ? "the last chord" : "the opening chord",
            card["Description"].AsText));

    private static double[] NotesOf(JsonNode card)
    {
        return [.. SoundOf(card["Prompt"].Items.Last()).Chunk(Recording.NoteLength)
            .Where(static note => Track.Loudness(note.AsSpan(Start, Window)) > 1e-3).Select(KnownPitchOf)];
    }

    /// <summary>Identifies a note by its samples, because thousands of notes are made of a few recordings.</summary>
    private static double KnownPitchOf(float[] note)
    {
        var heard = (note[Start], note[Start + 1], note[Start + Window]);
        return Pitches.TryGetValue(heard, out var pitch) ? pitch : Pitches[heard] = PitchOf(note);
    }

    /// <summary>All layers together are as loud as other sounds, and none is cut off.</summary>
    [Fact]
    public void PromptsContainNoClicks()
    {
        foreach (var (id, card) in Topics.SelectMany(static topic => topic.Value["Challenges"].Members.Take(8)))
        {
            var layers = card["Prompt"].Items.Select(SoundOf).ToArray();
            var prompt = new float[layers.Max(static layer => layer.Length)];
            foreach (var layer in layers)
                prompt.Add(layer, 0);
            // After a joint a string is plucked, while a melody begins softly.
            foreach (var (layer, sound) in card["Prompt"].Items.Zip(layers))
            {
                for (int i = 1, length = sound.Length / layer["Sequence"].Count; i < layer["Sequence"].Count; i++)
                {
                    Assert.All(
                        layer["Sampler"].AsText == "melody" ? [-Recording.Joint, 0, Recording.Joint]
                            : new[] { -Recording.Joint, 0 },
                        place => Assert.InRange(StepAround(sound, i * length + place), 0, Inaudible));
                }
            }

            Assert.InRange(prompt.Max(Math.Abs), 0.1, 0.99);
        }
    }

    private static float[] SoundOf(JsonNode layer) => ProgressionSynth.ConcatSlices(
        Recordings.All.Single(recording => recording.Bank.Name == layer["Sampler"].AsText).Bank,
        [.. layer["Sequence"].Items.Select(static slice => slice.AsText)], Recording.Joint, 22050);

    /// <summary>Returns how far a sample differs from the continuation of its neighbours.</summary>
    private static double StepAround(float[] sound, int at) => Enumerable.Range(at - 8, 16)
        .Where(i => i > 1 && i + 1 < sound.Length)
        .Select(i => Math.Abs(sound[i] - (sound[i - 1] + sound[i + 1]) / 2.0)).DefaultIfEmpty().Max();

    /// <summary>Returns the pitch as a MIDI note, by the shift at which the sound is most similar to itself.</summary>
    private static double PitchOf(float[] note)
    {
        const int longest = 420;
        var alike = Enumerable.Range(0, longest + 1).Select(lag =>
        {
            double both = 0, here = 1e-9, there = 1e-9;
            for (var i = Start; i < Start + Window; i++)
            {
                both += note[i] * note[i + lag];
                here += note[i] * note[i];
                there += note[i + lag] * note[i + lag];
            }

            return both / Math.Sqrt(here * there);
        }).ToArray();
        // The first frames are similar because the sound has hardly changed.
        var moved = Array.FindIndex(alike, static likeness => likeness < 0.5);
        var best = alike[moved..].Max();
        var period = Enumerable.Range(moved, longest - moved)
            .First(lag => alike[lag] > 0.97 * best && alike[lag] >= alike[lag + 1]);
        return 69 + 12 * Math.Log2((double)Track.Rate / period / 440);
    }
}
