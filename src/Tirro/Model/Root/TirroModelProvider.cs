using Orvo.UI;

namespace Tirro.Model;

/// By this type the owner of the learner's model is found.
public abstract class TirroModelProvider : ReactiveDataSource<TirroModel>;
