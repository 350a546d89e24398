namespace Engine;

/// <summary>A component that shows a value on a track: a slider, or a bar that can't be dragged.</summary>
public interface ISlider
{
    SceneEvent<float> OnValueChanged { get; }

    void Set(float value, bool sendCallback);
}
