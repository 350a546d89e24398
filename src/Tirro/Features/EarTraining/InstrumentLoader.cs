using Modules.Audio;
using Orvo.Remoting.Storage;
using Tirro.Shell;

namespace Tirro.EarTraining;

/// <summary>Loads the instruments for ear training. An instrument is a recording, and a JSON object that tells where
/// each sound lies in it.</summary>
internal static class InstrumentLoader
{
    /// <summary>Registers the instruments. Their recordings are decoded in the background, so that the first question
    /// needn't wait. Call it at each visit, since they aren't kept after it.</summary>
    public static async Task Register(IAssetProvider assets, string instrumentsUrl)
    {
        List<Task> decoding = [];
        foreach (var instrument in (await assets.Json(instrumentsUrl)).Items)
        {
            var sampler = SliceSampler.Get(instrument["name"].AsText);
            if (sampler is null)
            {
                sampler = SliceSampler.FromJson(instrument, static name => PackagedSounds.Read("ears/" + name));
                SliceSampler.Register(sampler);
            }

            decoding.Add(Task.Run(sampler.InitAudioData));
        }

        var all = Stage.GetState<State>().Decoding = Task.WhenAll(decoding);
        all.LogErrors();
    }

    /// <summary>Frees the 70 MB of the recordings once the learner reads another page, also of those that are still being
    /// decoded. Call it when a page with instruments is left.</summary>
    public static async Task Release()
    {
        GarbageCollection.IsDue = true;
        // Unlike the task itself, this doesn't throw.
        await Task.WhenAny(Stage.GetState<State>().Decoding);
        GarbageCollection.IsDue = true;
    }

    private sealed class State
    {
        public Task Decoding { get; set; } = Task.CompletedTask;
    }
}
