namespace VevazAzovaz.Ui;

/// <summary>
/// The data sets of one recycling list, such as its tabs. The lists stay their owner's: changes show at the next refresh.
/// </summary>
public sealed class LoopListBank
{
    private readonly List<(List<BaseRecycleScrollModel>? Rows, IParentRecycleScrollModel? Parent)> _sets = [];
    private int _current;

    public void AddContentData(List<BaseRecycleScrollModel>? contentData, IParentRecycleScrollModel? parentData = null) =>
        _sets.Add((contentData, parentData));

    public void SwapContentData(int index)
    {
        if (Has(index))
            _current = index;
    }

    public BaseRecycleScrollModel? GetContentModel(int index) => GetContentModel(_current, index);

    public BaseRecycleScrollModel? GetContentModel(int dataIndex, int index) => Rows(dataIndex)?.ElementAtOrDefault(index);

    public IParentRecycleScrollModel? GetParentContentModel() => Has(_current) ? _sets[_current].Parent : null;

    /// <summary>-1 when there is no list.</summary>
    public int GetCurrentDataLength() => Rows(_current)?.Count ?? -1;

    private bool Has(int dataIndex) => dataIndex >= 0 && dataIndex < _sets.Count;

    private List<BaseRecycleScrollModel>? Rows(int dataIndex) => Has(dataIndex) ? _sets[dataIndex].Rows : null;
}
