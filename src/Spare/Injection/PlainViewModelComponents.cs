using Tamsil.DependencyInjection;

namespace Tamsil.View;

public class DiFloatViewModelComponent : DiViewModelComponent<float>;

public class DiIntViewModelComponent : DiViewModelComponent<int>;

public class DiStringViewModelComponent : DiViewModelComponent<string>;
