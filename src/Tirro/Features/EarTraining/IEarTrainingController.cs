namespace Tirro.EarTraining;

/// Decides what comes next, and knows the topics that the pages show.
internal interface IEarTrainingController
{
    /// The prepared one.
    void StartSession();

    void StartTopicSession(string topicName);

    void SessionCompleted();

    void GoHome();

    float GetTopicMastery(string topic);

    Colour ColourOf(string topic);
}
