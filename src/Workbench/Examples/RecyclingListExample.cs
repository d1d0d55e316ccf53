/*
 * Gives a list its row models up front, while the row component sets its caption anew whenever it
 * is shown for a model.
 */
namespace Workbench;

/// <summary>Fills the recycling list on the same node with a thousand rows.</summary>
public sealed class RecyclingListExample : Component
{
    /// <summary>
    /// Numbers start at 1, so the first model reads "Row 1" and the last "Row 1000".
    /// </summary>
    protected override void OnCreate() =>
        Node.GetComponent<RecyclingList>()!
            .Initialize([.. Enumerable.Range(1, 1000).Select(number => new RecyclingListExampleRow.RowModel(number))]);
}

public sealed class RecyclingListExampleRow : RecyclingListCell
{
    public Label CaptionLabel = null!;

    public override void OnRowShown(int index, RecyclingListRowModel model) => CaptionLabel.Text = $"Row {((RowModel)model).Number}";

    public sealed class RowModel(int number) : RecyclingListRowModel
    {
        public int Number => number;
    }
}
