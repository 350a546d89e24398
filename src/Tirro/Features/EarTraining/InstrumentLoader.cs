using Modules.Audio;
using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// <summary>Loads the instruments for ear training. An instrument is a recording, and a JSON object that tells where
/// each sound lies in it.</summary>
internal static class InstrumentLoader
{
    /// <summary>Registers the instruments. Their recordings are decoded in the background, so that the first question
    /// needn't wait. Call it at each visit, since they aren't kept after it.</summary>
    public static async Task Register(IAssetProvider assets, string instrumentsUrl)
    {
        foreach (var instrument in (await assets.Json(instrumentsUrl)).Items)
        {
            var sampler = SliceSampler.Get(instrument["name"].AsText);
            if (sampler is null)
            {
                sampler = SliceSampler.FromJson(instrument, static name => PackagedSounds.Read("ears/" + name));
                SliceSampler.Register(sampler);
            }

            Task.Run(sampler.InitAudioData).LogErrors();
        }
    }
}
