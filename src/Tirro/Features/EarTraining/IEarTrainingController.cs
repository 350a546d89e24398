namespace Tirro.EarTraining;

/// <summary>Decides what comes next, and knows the topics that the pages show.</summary>
internal interface IEarTrainingController
{
    /// <summary>The prepared one.</summary>
    void StartSession();

    void StartTopicSession(string topicName);

    void SessionCompleted();

    /// <summary>The learner has read the pages that explain.</summary>
    void ExplainerCompleted();

    void GoHome();

    float GetTopicMastery(string topic);

    Colour ColourOf(string topic);
}
