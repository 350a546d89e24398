using Tirro.UI;

namespace Tirro.Tune;

/// Takes the place of the disc when nothing can be heard, and says what helps.
internal static class TunerTrouble
{
    public static SceneObject Build(Action allowMicrophone) => new("No microphone")
    {
        RectNode.Fill(), Parts.Icon("microphone-off", Place.At(186, 88, 40, 40), "mic-off"),
        Parts.Text("The tuner needs to hear your strings. You can also tune by ear.", "Body 2", Place.At(76, 138, 260, 48), align: HorizontalAlignment.Center),
        Buttons.Secondary("Allow the microphone", allowMicrophone, Place.At(76, 192, 260, Buttons.CardHeight), "microphone"),
    };
}
