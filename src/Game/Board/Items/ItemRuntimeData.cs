namespace VevazAzovaz.Board;

public partial class ItemRuntimeData;
