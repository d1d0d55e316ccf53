namespace RibbonRoom;

/// <summary>The player's places in the experiment namespaces, as last reported.</summary>
public class NamespaceEntity
{
    public List<NamespaceEntityItem> NamespaceEntityItems = [];
}

/// <summary>The player's place in one namespace.</summary>
public class NamespaceEntityItem
{
    public string NamespaceName = "";
    public double NamespaceValue;
}
