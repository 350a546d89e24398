using global::Cairnel;

namespace Modules.Audio;

/// <summary>A native component with parameters, which are known by an index.</summary>
public abstract class AudioProcessor : NativeComponent
{
    protected void SetParameter(int index, float value) =>
        EntryPoints.AudioComponent_SetParameter(Instance, index, value);

    protected float GetParameter(int index) => EntryPoints.AudioComponent_GetParameter(Instance, index);
}
