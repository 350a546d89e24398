using global::Cairnel;

namespace Modules.Audio;

/// <summary>A component of the audio library with parameters. <see cref="Parameter"/> lists their indices.</summary>
public abstract class AudioProcessor : NativeComponent
{
    protected void SetParameter(int index, float value) =>
        EntryPoints.AudioComponent_SetParameter(Instance, index, value);

    protected float GetParameter(int index) => EntryPoints.AudioComponent_GetParameter(Instance, index);

    /// <summary>Reads successive results, all of the same analysis.</summary>
    protected void GetParameters(int index, Span<float> values) =>
        EntryPoints.AudioComponent_GetParameters(Instance, index, values);
}
