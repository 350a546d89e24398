using Tamsil.DependencyInjection;

namespace Tamsil.View;

// Names for the commonest types, so that components needn't be generic.
public class DiFloatViewModelComponent : DiViewModelComponent<float>;

public class DiIntViewModelComponent : DiViewModelComponent<int>;

public class DiStringViewModelComponent : DiViewModelComponent<string>;
