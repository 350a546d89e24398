using Modules.Audio;
using Orvo.Remoting.Storage;

namespace Tirro.EarTraining;

/// The band of the ear training. Its recordings are unpacked side by side, when they are first needed.
internal static class SamplerFiles
{
    public static async Task Register(IAssetProvider assets, string layouts)
    {
        var samplers = (await assets.Json(layouts)).Items.Select(SliceSampler.FromJson).ToArray();
        if (samplers.All(static sampler => SliceSampler.Get(sampler.Name) is not null))
            return;
        await Task.WhenAll(samplers.Select(static sampler =>
            Task.Run(() => sampler.SlicesClip = PackagedSounds.Get("ears/" + sampler.Name))));
        foreach (var sampler in samplers)
            SliceSampler.Register(sampler);
    }
}
