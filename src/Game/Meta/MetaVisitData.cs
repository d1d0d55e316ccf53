namespace VevazAzovaz.Meta;

/// <summary>A character as the collection lists her.</summary>
public partial class MetaVisitData
{
    public int EventIndex;
    public int Level;
    public string Name = "";

    /// <summary>The text keys of what she says when her room has changed.</summary>
    public List<string> BackgroundChangeText = [];
}
