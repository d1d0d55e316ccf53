namespace Workbench;

/// <summary>Fills the recycling list on the same node with a thousand rows.</summary>
public sealed class ListExample : Component
{
    protected override void OnCreate() =>
        Node.GetComponent<RecyclingList>()!.Initialize([.. Enumerable.Range(1, 1000).Select(number => new ListExampleRow.Model(number))]);
}

public sealed class ListExampleRow : RecyclingListCell
{
    public Label CaptionLabel = null!;

    public override void OnRowShown(int index, RecyclingListRow model) => CaptionLabel.Text = $"Row {((Model)model).Number}";

    public sealed class Model(int number) : RecyclingListRow
    {
        public int Number => number;
    }
}
