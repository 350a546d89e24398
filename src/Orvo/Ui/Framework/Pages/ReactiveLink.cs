namespace Orvo.UI;

/// <summary>A page in two parts that share a model. The view stays in the scene and owns the model; the content is
/// created anew each time the page is shown.</summary>
/// <typeparam name="TModelType">The type of the model's value.</typeparam>
/// <typeparam name="TSceneData">What the scene provides to the page: events, settings and assets.</typeparam>
public abstract class ReactiveLink<TModelType, TSceneData>
{
    /// <summary>Creates the page's model if none was set.</summary>
    public interface ISceneViewModel
    {
        IMutableObservable<TModelType> CreateViewModel();
    }

    /// <summary>The part of the page that stays in the scene. It owns the model, and passes it to each new
    /// content.</summary>
    public abstract class SceneView : ViewModelComponent<TModelType>, IViewContainer, IContentLinker, ISceneViewModel
    {
        public required ViewContainerMixin<Content> ViewContainer { get; init; }

        public TSceneData SceneData { get; set; } = default!;

        /// <summary>The model, or this view itself if the model is read-only.</summary>
        public new IMutableObservable<TModelType> Model
        {
            get => Observable as IMutableObservable<TModelType> ?? this;
            set => base.Model = value;
        }

        public virtual bool ShowContent
        {
            get => ViewContainer.ShowContent;
            set
            {
                ViewContainer.SetUp(Object, this);
                ViewContainer.ShowContent = value;
            }
        }

        public virtual SceneObject? ContentViewObject => ViewContainer.ContentViewObject;

        public void Prepare() => ViewContainer.Prepare();

        public virtual void Link(SceneObject contentViewObject)
        {
            var content = ContentOf(contentViewObject);
            content.Observable = Observable;
            content.Mutator = Mutator;
            content.SceneData = SceneData;
        }

        public virtual void Unlink(SceneObject contentViewObject)
        {
            var content = ContentOf(contentViewObject);
            content.Mutator = null;
            content.Observable = null;
            content.SceneData = default!;
        }

        public virtual IMutableObservable<TModelType> CreateViewModel() => new MutableObservable<TModelType>(default!);

        protected override void CreateModelIfNotSet()
        {
            if (!HasModel)
                Model = CreateViewModel();
        }

        protected override void WakeStep()
        {
            base.WakeStep();
            ViewContainer.SetUp(Object, this);
        }

        protected override void EnableStep()
        {
            CreateModelIfNotSet();
            ViewContainer.Enable();
            base.EnableStep();
        }

        protected override void DisableStep()
        {
            base.DisableStep();
            ViewContainer.Disable();
        }

        private static Content ContentOf(SceneObject target) =>
            target.Get<Content>() ?? throw new InvalidOperationException($"{target} has no content of this page.");
    }

    /// <summary>The content of the page, which uses the view's model.</summary>
    public class Content : ViewModelComponent<TModelType>
    {
        public TSceneData SceneData { get; set; } = default!;

        protected override void CreateModelIfNotSet()
        {
            if (!HasModel)
            {
                throw new InvalidOperationException(
                    $"{typeof(Content)} must have a model in place before it is accessed.");
            }
        }
    }
}

/// <summary>A state and the events that belong to it.</summary>
public sealed record ReactiveViewModelData<TState, TEvents>(TEvents Events, IMutableObservable<TState> State);
