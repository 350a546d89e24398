namespace Engine;

/// <summary>Shows a value on a way, whether or not it can be dragged there.</summary>
public interface ISlider
{
    SceneEvent<float> OnValueChanged { get; }

    void Set(float value, bool sendCallback);
}
