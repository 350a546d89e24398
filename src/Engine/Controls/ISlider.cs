namespace Engine;

/// <summary>Shows a value on a track, whether or not it can be dragged.</summary>
public interface ISlider
{
    SceneEvent<float> OnValueChanged { get; }

    void Set(float value, bool sendCallback);
}
