namespace VevazAzovaz.Board;

public partial class CellController;
