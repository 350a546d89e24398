namespace Tirro.EarTraining;

/// <summary>Controls the pages of ear training, and provides the topics that they show.</summary>
internal interface IEarTrainingController
{
    /// <summary>Starts the session whose questions the home page has chosen. New topics are explained first.</summary>
    void StartSession();

    void StartTopicSession(string topicName);

    void SessionCompleted();

    /// <summary>Called when the learner has read the explanations.</summary>
    void ExplainerCompleted();

    void GoHome();

    float GetTopicMastery(string topic);

    Colour ColourOf(string topic);
}
