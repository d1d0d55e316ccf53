namespace Groundwork;

/// <summary>The data of a row in a recycling list.</summary>
public abstract class BaseRecycleScrollModel
{
    /// <summary>The index of the template that shows the row.</summary>
    public int TemplateIndex;
}

/// <summary>The owner of a recycling list. Each cell receives it when it is created.</summary>
public interface IParentRecycleScrollModel;

/// <summary>A cell of a recycling list. It is created once and then shows different rows.</summary>
public abstract class BaseRecycleScrollItem : Component
{
    public int TemplateIndex { get; internal set; }

    public BaseRecyclingController BaseRecyclingController { get; private set; } = null!;

    public virtual void Initialize(BaseRecyclingController baseRecyclingController, IParentRecycleScrollModel? parentData) =>
        BaseRecyclingController = baseRecyclingController;

    public virtual void OnRowShown(int index, BaseRecycleScrollModel model) { }

    public virtual void OnRowHidden() { }
}
