using System.Data;
using System.Data.Common;
using Npgsql;

namespace CloudServer;

/// A PostgreSQL database, which several servers may share.
internal sealed class PostgresStore : CloudStore
{
    public PostgresStore(string connection, CloudThread thread) => throw new NotImplementedException();

    public override long Version => 0;
    public override bool IsBusy(DbException error) => false;
    protected override string BeginWrite => "";
    protected override string BeginRead => "";
    protected override DbCommand Compile(string sql, int parameters) => throw new NotImplementedException();
    protected override void RollBack() { }
}
