namespace Tirro.EarTraining;

/// <summary>Controls the pages of ear training, and provides the topics that they show.</summary>
internal interface IEarTrainingController
{
    /// <summary>Starts the session whose questions the home page has chosen. New topics are explained first.</summary>
    void StartSession();

    /// <summary>Starts a session with questions of a single topic, which is explained first.</summary>
    void StartTopicSession(string topicName);

    void SessionCompleted();

    /// <summary>Called when the learner has read the explanations.</summary>
    void ExplainerCompleted();

    void GoHome();

    /// <summary>Returns the learner's progress in a topic, from 0 to 1.</summary>
    float GetTopicMastery(string topic);

    Colour ColourOf(string topic);
}
