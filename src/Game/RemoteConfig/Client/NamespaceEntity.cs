namespace RibbonRoom;

/// <summary>The player's positions in the experiment namespaces, as they were last reported.</summary>
public class NamespaceEntity
{
    public List<NamespaceEntityItem> NamespaceEntityItems = [];
}

public class NamespaceEntityItem
{
    public string NamespaceName = "";
    public double NamespaceValue;
}
