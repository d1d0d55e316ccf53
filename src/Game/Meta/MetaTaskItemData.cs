namespace VevazAzovaz.Meta;

/// <summary>The authored side of a makeover task.</summary>
public partial class MetaTaskItemData
{
    public int Level;
    public int TaskNo;
    public bool IsOptionalTask;
}
