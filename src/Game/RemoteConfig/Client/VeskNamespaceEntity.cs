namespace VevazAzovaz.RemoteConfig;

/// <summary>The player's places in the experiment namespaces, as last reported.</summary>
public class VeskNamespaceEntity
{
    public List<VeskNamespaceEntityItem> NamespaceEntityItems = [];
}

/// <summary>The player's place in one namespace.</summary>
public class VeskNamespaceEntityItem
{
    public string NamespaceName = "";
    public double NamespaceValue;
}
