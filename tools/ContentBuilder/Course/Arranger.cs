using Tirro.EarTraining;

namespace ContentBuilder.Course;

/// <summary>Composes the music of the questions: a small band plays the chords, and one instrument the
/// melody.</summary>
internal sealed class Arranger(CourseBanks banks, Random random)
{
    /// <summary>How many of the best arrangements are continued at each chord, and among how many one is chosen at the
    /// end.</summary>
    private const int Kept = 50, Finalists = 3;

    /// <summary>Returns the layers bass, piano, ukulele and maybe percussion, each with a slice for each chord. Callers
    /// can add layers to the list.</summary>
    public List<SamplerSequence> ComposeBackingTrack(IEnumerable<Chord> chords, bool withPercussion)
    {
        var voices = DoVoiceLeading(chords).ToReverseEnumerable().Reverse().ToArray();
        List<SamplerSequence> layers =
        [
            Layer(voices.Select(static voice => voice.BassNote)),
            Layer(voices.Select(static voice => voice.PianoChord)),
            Layer(voices.Select(static voice => voice.UkeChord)),
        ];
        if (withPercussion)
        {
            layers.Add(new(banks.Percussion, [.. voices.Select(
                (_, i) => banks.Percussion.SlicesLayout[i % banks.Percussion.SlicesLayout.Count].Name)]));
        }

        return layers;
    }

    public List<SamplerSequence> ComposeBackingTrack(int key, IEnumerable<int> degrees, bool withPercussion) =>
        ComposeBackingTrack(Scale.TonalProgression(key, degrees), withPercussion);

    /// <summary>Returns the slices of a melody. A repeated note is held, and a note that the bank lacks is
    /// silent.</summary>
    public SamplerSequence PickMelodySlices(IEnumerable<int> melodySteps, int slicesPerStep = 1)
    {
        var (note, part) = (-1, -1);
        List<string> names = [];
        foreach (var step in melodySteps)
        {
            if (step != note)
                (note, part) = (step, 0);
            for (var i = 0; i < slicesPerStep; i++, part++)
            {
                names.Add((banks.Melody.Where(slice => slice.PrimaryNote == note && slice.SecondaryNote <= part)
                    .MaxBy(static slice => slice.SecondaryNote) ?? banks.Melody[0]).Key);
            }
        }

        return new(banks.BasicMelody, names);
    }

    private static SamplerSequence Layer(IEnumerable<SliceModel> slices) =>
        new(slices.First().Sampler, [.. slices.Select(static slice => slice.Key)]);

    private VoiceLeading DoVoiceLeading(IEnumerable<Chord> chords)
    {
        VoiceLeading?[] beam = [null];
        foreach (var chord in chords)
        {
            (SliceModel Bass, SliceModel Uke, SliceModel Piano)[] ways =
            [
                .. from bass in banks.BassNotesPerChroma[chord.Root]
                   from piano in banks.PianoChords.Where(chord.Matching)
                   from uke in banks.UkeChords.Where(chord.Matching)
                   select (bass, uke, piano),
            ];
            beam =
            [
                .. beam.SelectMany(voice => ways.Select(way => new VoiceLeading(way.Bass, way.Uke, way.Piano, voice)))
                    .OrderBy(static voice => voice.Badness).Take(Kept),
            ];
        }

        return beam[random.Next(Math.Min(Finalists, beam.Length))]
            ?? throw new ArgumentException("There are no chords.", nameof(chords));
    }
}
