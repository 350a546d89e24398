namespace Tirro.EarTraining;

/// <summary>A recording, and the positions of its slices.</summary>
internal class SliceSampler(string name, Func<SoundClip>? decode = null) : ISliceSampler
{
    /// <summary>The rate of all recordings.</summary>
    private const int SampleRate = 44100;

    /// <summary>The gain of each channel when two are mixed to one, which keeps the loudness of the whole.</summary>
    private const float ChannelGain = 0.70710677f;

    private static readonly string[] DefaultChromaticScale =
    [
        "E", "Em", "F", "Fm", "F#", "F#m", "G", "Gm", "G#", "G#m", "A", "Am", "A#", "A#m", "B", "Bm", "C", "Cm", "C#",
        "C#m", "D", "Dm", "D#", "D#m",
    ];

    private readonly Lock _lock = new();

    /// <summary>The recording with one channel. Recordings are large, so only a weak reference is cached.</summary>
    private readonly WeakReference<SoundClip?> _mono = new(null);
    private Dictionary<string, Slice>? _slicesByName;

    public string Name { get; private set; } = name;

    /// <summary>The recording. If it isn't set, it is decoded each time.</summary>
    public SoundClip? SlicesClip
    {
        get => field ?? decode?.Invoke();
        set
        {
            field = value;
            _mono.SetTarget(null);
        }
    }

    public IReadOnlyList<Slice> SlicesLayout
    {
        get;
        protected set => (field, _slicesByName) = (value, null);
    } = [];

    /// <summary>The samplers to which the course document refers by name.</summary>
    private static Dictionary<string, ISliceSampler> SamplersLibrary => Stage.GetState<Library>().Samplers;

    private Dictionary<string, Slice> SlicesByName =>
        _slicesByName ??= SlicesLayout.ToDictionary(static slice => slice.Name);

    private SoundClip RequiredClip =>
        SlicesClip ?? throw new InvalidOperationException($"The sampler {Name} has no recording.");

    public static void Register(ISliceSampler sampler) => SamplersLibrary[sampler.Name] = sampler;

    public static ISliceSampler? Get(string name) => SamplersLibrary.GetValueOrDefault(name);

    public static SliceSampler FromJson(JsonNode node, Func<string, SoundClip>? decode = null) => new(
        node["name"].AsText, decode is null ? null : () => decode(node["name"].AsText))
    {
        SlicesLayout = ReadLayout(node),
    };

    /// <summary>Reads the name and the layout. The recording stays.</summary>
    public void FromJsonString(string jsonString)
    {
        var node = JsonNode.Parse(jsonString);
        Name = node["name"].AsText;
        SlicesLayout = ReadLayout(node);
    }

    public JsonNode ToJson() => JsonNode.Object(
        ("name", Name),
        ("slices", JsonNode.Object(SlicesLayout.Select(static slice => (slice.Name, JsonNode.Object(
            ("start", slice.Start), ("length", slice.Length)))))));

    /// <summary>Divides the recording into equal slices.</summary>
    public void SetEvenLayout(int slicesCount) =>
        SlicesLayout = CreateSlices(Enumerable.Range(0, slicesCount).Select(static i => $"Slice_{i}"), slicesCount);

    /// <summary>Sets the layout for a recording of all major and minor chords from E on.</summary>
    public void SetDefaultChromaticLayout(int beatsPerBar) => SlicesLayout = CreateSlices(
        from chord in DefaultChromaticScale
        from beat in Enumerable.Range(1, beatsPerBar)
        select beat == 1 ? chord : $"{chord}_{beat}",
        DefaultChromaticScale.Length * beatsPerBar);

    public void InitAudioData()
    {
        // Creates the dictionary before several threads read it.
        lock (_lock)
            _ = SlicesByName;
        GetMono();
    }

    public float[]? GetSliceAudioData(string sliceName, int excessStart, int excessEnd)
    {
        if (GetSlice(sliceName) is { Length: > 0 } slice)
            return ReadSamples(slice.Start, slice.Length, excessStart, excessEnd);
        Log.Error($"Slice not found: {sliceName} in {Name}");
        return null;
    }

    public float[]? GetSlicesRangeAudioData(string firstSlice, int nextSlicesCount, int excessStart, int excessEnd)
    {
        var first = SlicesLayout.TakeWhile(slice => slice.Name != firstSlice).Count();
        if (first < SlicesLayout.Count)
        {
            return ReadSamples(
                SlicesLayout[first].Start,
                Enumerable.Range(first, nextSlicesCount).Sum(at => SlicesLayout[at % SlicesLayout.Count].Length),
                excessStart, excessEnd);
        }

        Log.Error($"Slice not found: {firstSlice}");
        return null;
    }

    /// <summary>Returns a slice, or an empty one without a name if it doesn't exist.</summary>
    public Slice GetSlice(string sliceName) => SlicesByName.GetValueOrDefault(sliceName);

    public int GetSliceLength(string sliceName) => GetSlice(sliceName).Length;

    public bool HasSlice(string sliceName) => SlicesByName.ContainsKey(sliceName);

    public SoundClip? GetSliceAsAudioClip(string sliceName)
    {
        if (GetSliceLength(sliceName) == 0)
            return null;
        InitAudioData();
        var slice = GetSlice(sliceName);
        return new(ReadSamples(slice.Start, slice.Length, 0, 0), 1, SampleRate) { Name = sliceName };
    }

    /// <summary>Copies samples from this position on. After the end, the recording starts over.</summary>
    public void CopyAudioRange(float[] samples, int start) => GetMono().Read(samples, start);

    protected int GetPartLength(int parts) => parts == 0 ? 0 : RequiredClip.Frames / parts;

    private SoundClip GetMono()
    {
        // Several layers can use the same recording, each on a worker thread of its own.
        lock (_lock)
        {
            if (_mono.TryGetTarget(out var mono))
                return mono;
            var clip = RequiredClip;
            mono = clip.Channels == 1 ? clip : MixToMono(clip);
            _mono.SetTarget(mono);
            return mono;
        }
    }

    private static SoundClip MixToMono(SoundClip clip)
    {
        var all = new float[clip.Frames * clip.Channels];
        clip.Read(all, 0);
        var mono = new float[clip.Frames];
        for (var i = 0; i < all.Length; i++)
            mono[i / clip.Channels] += ChannelGain * all[i];
        return new(mono, 1, clip.Rate);
    }

    private static Slice[] ReadLayout(JsonNode node) =>
    [
        .. node["slices"].Members.Select(
            static slice => new Slice(slice.Key, slice.Value["start"].AsInt, slice.Value["length"].AsInt)),
    ];

    private float[] ReadSamples(int start, int length, int excessStart, int excessEnd)
    {
        var samples = new float[excessStart + length + excessEnd];
        CopyAudioRange(samples, start - excessStart);
        return samples;
    }

    private Slice[] CreateSlices(IEnumerable<string> names, int count)
    {
        var length = GetPartLength(count);
        return [.. names.Select((name, i) => new Slice(name, i * length, length))];
    }

    private sealed class Library
    {
        public Dictionary<string, ISliceSampler> Samplers { get; } = [];
    }
}
