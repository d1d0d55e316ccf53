namespace Groundwork;

/// <summary>The data of a row in a recycling list.</summary>
public abstract class RecyclingListRowModel
{
    /// <summary>The index of the template that shows the row.</summary>
    public int TemplateIndex;
}

/// <summary>The owner of a recycling list. Each cell receives it when it is created.</summary>
public interface IRecyclingListOwner;

/// <summary>A cell of a recycling list. It is created once and then shows different rows.</summary>
public abstract class RecyclingListCell : Component
{
    public int TemplateIndex { get; internal set; }

    public RecyclingList RecyclingList { get; private set; } = null!;

    public virtual void Initialize(RecyclingList recyclingList, IRecyclingListOwner? listOwner) => RecyclingList = recyclingList;

    public virtual void OnRowShown(int index, RecyclingListRowModel model) { }

    public virtual void OnRowHidden() { }
}
