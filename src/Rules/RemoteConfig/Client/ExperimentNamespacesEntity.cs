namespace RibbonRoom;

/// <summary>The player's positions in the experiment namespaces, as they were last reported.</summary>
public class ExperimentNamespacesEntity
{
    public List<ExperimentNamespacePositionEntity> NamespaceEntityItems = [];
}

public class ExperimentNamespacePositionEntity
{
    public string NamespaceName = "";
    public double NamespaceValue;
}
