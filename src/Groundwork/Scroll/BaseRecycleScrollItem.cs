namespace Groundwork;

/// <summary>The data of one row of a recycling list.</summary>
public abstract class BaseRecycleScrollModel
{
    /// <summary>Which of the list's templates shows the row.</summary>
    public int TemplateIndex;
}

/// <summary>Whatever owns a list of rows; every cell is told of it once.</summary>
public interface IParentRecycleScrollModel;

/// <summary>A cell of a recycling list: made once, then filled with one row after another.</summary>
public abstract class BaseRecycleScrollItem : Component
{
    public int TemplateIndex { get; internal set; }

    public BaseRecyclingController BaseRecyclingController { get; private set; } = null!;

    public virtual void Initialize(BaseRecyclingController baseRecyclingController, IParentRecycleScrollModel? parentData) =>
        BaseRecyclingController = baseRecyclingController;

    public virtual void OnRowShown(int index, BaseRecycleScrollModel model) { }

    public virtual void OnRowHidden() { }
}
