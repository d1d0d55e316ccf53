/*
 * Hands a list one model per row, and the row component writes the number of the model it is given
 * into its label.
 */
namespace Workbench;

/// <summary>Fills the recycling list on the same node with a thousand rows.</summary>
public sealed class ListExample : Component
{
    protected override void OnCreate() =>
        Node.GetComponent<RecyclingList>()!
            .Initialize([.. Enumerable.Range(1, 1000).Select(number => new ListExampleRow.RowModel(number))]);
}

public sealed class ListExampleRow : RecyclingListCell
{
    public Label CaptionLabel = null!;

    /// <summary>
    /// The cast requires that the list was filled with this class's own RowModel.
    /// </summary>
    public override void OnRowShown(int index, RecyclingListRowModel model) => CaptionLabel.Text = $"Row {((RowModel)model).Number}";

    public sealed class RowModel(int number) : RecyclingListRowModel
    {
        public int Number => number;
    }
}
